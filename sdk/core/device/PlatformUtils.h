#pragma once

#include "engine/values/Vec2.h"
#include <string>
#include <vector>

namespace sdk
{

// Device, OS and locale of the player. Fields that aren't known keep their defaults.
struct KivoDeviceInfo
{
    std::string Brand, Language, Model;
    std::string TimeZone; // "Asia/Tokyo", or the UTC offset: "09:00:00"
    std::string Local;    // "ja_JP"
    std::string CountryCode;
    std::string DeviceName = "Unknown", DeviceType = "Unknown", OSVersion = "Unknown";
};

// Memory of the Java virtual machine, in bytes; -1: not known.
struct JvmHeap
{
    long long Max = -1, Total = -1, Free = -1;
};

class IDeviceAgent
{
public:
    virtual ~IDeviceAgent() = default;
    virtual KivoDeviceInfo GetDeviceInfo() = 0;
    virtual std::string GetAndroidAdvertiserId() { return ""; } // empty if there is none
    virtual std::string GetAndroidId() { return ""; }
    virtual JvmHeap GetJvmHeap() { return {}; } // is sent with each "ad_opportunity" event
};

namespace PlatformUtils
{

KivoDeviceInfo GetDeviceInfo();
KivoDeviceInfo EngineInfo(); // fallback without an IDeviceAgent: locale, country and time zone

// For an IDeviceAgent on Android: parses the text of the native side, "acme$en$X1$..$Asia/Tokyo$ja_JP$JP$14".
// Throws std::invalid_argument if fields are missing.
KivoDeviceInfo ParseDeviceInfo(const std::string& text);

std::string AndroidAdvertiserId();
std::string AndroidId(); // also empty for ids that many devices share

} // namespace PlatformUtils

// Size, pixel density and notch of the screen.
struct DisplayMetric
{
    engine::Vec2 ScreenSize; // pixels
    float Dpi = 160;
    bool HasNotch = false;
    float StatusBarHeight = 0; // pixels

    static DisplayMetric Get(); // a snapshot of the current screen

    bool IsTablet() const; // diagonal of 7 inches or more, aspect ratio below 1.9
    bool IsLandscape() const { return ScreenSize.x > ScreenSize.y; }
    float DevicePixelRatio() const { return Dpi / 160; }
};

namespace DeviceUtils
{
bool IsTablet();
}

// The screen orientations that an app supports, on phones and on tablets.
struct DisplayConstraint
{
    enum OrientationCapability { Portrait = 1, Landscape = 2, Fully = 3 };

    OrientationCapability Mobile = Fully, Tablet = Fully;

    OrientationCapability GetCapabilities(const DisplayMetric& screen) const
    {
        return screen.IsTablet() ? Tablet : Mobile;
    }
    bool Validate(const DisplayMetric& screen) const // whether the app supports its present orientation
    {
        return GetCapabilities(screen) & (screen.IsLandscape() ? Landscape : Portrait);
    }
};

} // namespace sdk
