#pragma once

#include "engine/core/Vec2.h"
#include <string>
#include <vector>

namespace sdk
{

// What the player plays on, and where. Empty where nobody knows.
struct KivoDeviceInfo
{
    std::string Brand, Language, Model;
    std::string TimeZone; // "Asia/Tokyo", or the distance from UTC: "09:00:00"
    std::string Local;    // "ja_JP"
    std::string CountryCode;
    std::string DeviceName = "Unknown", DeviceType = "Unknown", OSVersion = "Unknown";
};

class IDeviceAgent
{
public:
    virtual ~IDeviceAgent() = default;
    virtual KivoDeviceInfo GetDeviceInfo() = 0;
    virtual std::string GetAndroidAdvertiserId() { return ""; } // empty: there is none
    virtual std::string GetAndroidId() { return ""; }
};

namespace PlatformUtils
{

KivoDeviceInfo GetDeviceInfo();
KivoDeviceInfo EngineInfo(); // what is known without a phone
std::string AndroidAdvertiserId();
std::string AndroidId(); // empty, too, for the ids that many devices share

} // namespace PlatformUtils

// The screen that the game believes to have.
struct DisplayMetric
{
    engine::Vec2 ScreenSize; // pixels
    float Dpi = 160;
    bool HasNotch = false;
    float StatusBarHeight = 0; // pixels

    static DisplayMetric Get(); // as it is now

    bool IsTablet() const; // 7 inches and more, and not as slim as a phone
    bool IsLandscape() const { return ScreenSize.x > ScreenSize.y; }
    float DevicePixelRatio() const { return Dpi / 160; }
};

namespace DeviceUtils
{
bool IsTablet();
}

} // namespace sdk
