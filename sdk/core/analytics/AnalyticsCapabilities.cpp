/*
 * Formats a set of destinations for the log and converts event parameters for one destination.
 */
#include "sdk/core/analytics/AnalyticsCapabilities.h"

namespace sdk
{

std::string AnalyticsCapabilities::FlagStr() const
{
    // Letter positions equal bit positions: 5 has bits 0 and 2 and gives "F-K---".
    std::string flags = "FMKATY";
    for (size_t bit = 0; bit < flags.size(); ++bit)
        if (!(Value >> bit & 1))
            flags[bit] = '-';
    return flags;
}

KivoMap AppEventOptions::ParametersFor(AnalyticsCapabilities::Bit destination,
                                       const KivoMap& parameters) const
{
    auto convertor = Convertors.find(destination);
    return convertor == Convertors.end() ? parameters : convertor->second(parameters);
}

} // namespace sdk
