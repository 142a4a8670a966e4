#include "sdk/core/device/RegionUtils.h"

#include "engine/host/Device.h"
#include "engine/values/Texts.h"
#include <algorithm>
#include <set>

namespace sdk
{

// The region of the locale: "BR" of "pt-BR".
std::string RegionUtils::CountryCode()
{
    const std::string& locale = engine::ThisDevice().language;
    size_t last = locale.rfind('-');
    return last != std::string::npos && locale.size() == last + 3 ? locale.substr(last + 1) : "";
}

// Greece has two codes: devices use GR, the EU uses EL.
bool RegionUtils::IsEea(std::string countryCode)
{
    static const std::set<std::string> EeaCountryCodes{
        "AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "EL", "ES", "FI", "FR", "GB", "GR", "HR", "HU",
        "IE", "IS", "IT", "LI", "LT", "LU", "LV", "MT", "NL", "NO", "PL", "PT", "RO", "SE", "SI", "SK"};
    return EeaCountryCodes.contains(engine::ToUpperAscii(countryCode));
}

} // namespace sdk
