#include "sdk/core/device/PlatformUtils.h"

#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "sdk/core/log/Logger.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/PlatformServices.h"
#include <algorithm>
#include <cmath>
#include <sstream>

namespace sdk
{

// ---------------------------------------------------------------- the device

// UTC offset: "09:00:00", "-05:00:00"
static std::string UtcOffset()
{
    const long seconds = engine::Clock::Local(engine::Clock::UnixMs()).tm_gmtoff, size = std::abs(seconds);
    char text[32];
    std::snprintf(text, sizeof text, "%s%02ld:%02ld:%02ld", seconds < 0 ? "-" : "", size / 3600,
                  size / 60 % 60, size % 60);
    return text;
}

// The region of a locale: "BR" of "pt-BR"; empty if it has none.
static std::string RegionOf(const std::string& locale)
{
    const size_t last = locale.rfind('-');
    return last != locale.npos && locale.size() == last + 3 ? locale.substr(last + 1) : "";
}

KivoDeviceInfo PlatformUtils::GetDeviceInfo()
{
    return PlatformServices::Query(&IDeviceAgent::GetDeviceInfo).value_or(EngineInfo());
}

KivoDeviceInfo PlatformUtils::EngineInfo()
{
    KivoDeviceInfo info;
    info.Local = engine::ThisDevice().language;
    info.Language = info.Local.substr(0, info.Local.find('-'));
    info.CountryCode = RegionOf(info.Local);
    std::ranges::replace(info.Local, '-', '_');
    info.TimeZone = UtcOffset();
    return info;
}

// brand, language, model, unused, time zone, locale, country, OS version
KivoDeviceInfo PlatformUtils::ParseDeviceInfo(const std::string& text)
{
    std::istringstream rest(text + "$"); // getline drops an empty field at the end
    std::vector<std::string> fields;
    for (std::string field; std::getline(rest, field, '$');)
        fields.push_back(field);
    if (fields.size() < 8)
        throw std::invalid_argument("The device info has fewer than 8 fields: " + text);
    return {.Brand = fields[0],
            .Language = fields[1],
            .Model = fields[2],
            .TimeZone = fields[4],
            .Local = fields[5],
            .CountryCode = fields[6],
            .DeviceType = "android",
            .OSVersion = fields[7]};
}

std::string PlatformUtils::AndroidAdvertiserId()
{
    return PlatformServices::Query(&IDeviceAgent::GetAndroidAdvertiserId).value_or("");
}

// False for malformed ids, and for those that all emulators or all phones of one maker share.
static bool IsUniqueId(const std::string& id)
{
    return id.size() == 16 && id.find_first_not_of("0123456789abcdefABCDEF") == id.npos &&
           !id.starts_with("00000000") && id != "9774d56d682e549c";
}

std::string PlatformUtils::AndroidId()
{
    std::string id = PlatformServices::Query(&IDeviceAgent::GetAndroidId).value_or("");
    if (!IsUniqueId(id))
        id.clear();
    Logger::D("Android ID: " + ToSecretString(id, 2), "DeviceAgent");
    return id;
}

// ---------------------------------------------------------------- the screen

DisplayMetric DisplayMetric::Get()
{
    const engine::Device& device = engine::ThisDevice();
    const bool hasNotch = device.safeArea.top > 0 || device.safeArea.bottom > 0;
    return {device.pixels, device.dpi > 0 ? device.dpi : 160, hasNotch, device.safeArea.top};
}

bool DisplayMetric::IsTablet() const
{
    const auto [shorter, longer] = std::minmax(ScreenSize.x, ScreenSize.y);
    return longer / shorter < 1.9f && std::hypot(ScreenSize.x, ScreenSize.y) / Dpi >= 7;
}

bool DeviceUtils::IsTablet()
{
    return DisplayMetric::Get().IsTablet();
}

} // namespace sdk
