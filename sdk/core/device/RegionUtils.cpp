#include "sdk/core/device/RegionUtils.h"

#include "engine/values/Texts.h"
#include "sdk/core/device/PlatformUtils.h"
#include <set>

namespace sdk
{

std::string RegionUtils::CountryCode()
{
    std::string country = PlatformUtils::GetDeviceInfo().CountryCode;
    if (country.empty())
        country = PlatformUtils::EngineInfo().CountryCode;
    return engine::ToUpperAscii(country); // some devices report "br"
}

// Greece has two codes: devices use GR, the EU uses EL.
bool RegionUtils::IsEea()
{
    static const std::set<std::string> EeaCountryCodes{
        "AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "EL", "ES", "FI", "FR", "GB", "GR", "HR", "HU",
        "IE", "IS", "IT", "LI", "LT", "LU", "LV", "MT", "NL", "NO", "PL", "PT", "RO", "SE", "SI", "SK"};
    return EeaCountryCodes.contains(CountryCode());
}

} // namespace sdk
