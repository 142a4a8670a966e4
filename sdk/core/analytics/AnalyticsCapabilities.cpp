#include "sdk/core/analytics/AnalyticsCapabilities.h"

namespace sdk
{

std::string AnalyticsCapabilities::FlagStr() const
{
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

const EventRule* EventTransmitStrategy::GetRule(const std::string& eventName) const
{
    if (auto known = ExplicitEvents.find(eventName); known != ExplicitEvents.end())
        return &known->second;
    for (const auto& [isMeant, rule] : PriorityRules)
        if (!eventName.empty() && isMeant(eventName))
            return &rule;
    return nullptr;
}

} // namespace sdk
