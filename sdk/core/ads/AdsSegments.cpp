/*
 * Describes the user and the device as numbers: CreateSegments pairs each segment key with one
 * number, which a helper derives from a setting, the device, the network or a stored property. If
 * a value is unknown, its helper either returns an empty Value, and the segment is left out, or a
 * fixed number, and the segment stays. Everything is read anew at each call.
 */
#include "sdk/core/ads/AdsSegments.h"

#include "engine/values/Texts.h"
#include "sdk/core/ads/AdImpressionController.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/storage/KivoSettings.h"
#include <algorithm>
#include <map>

namespace sdk
{

using Value = std::optional<int>;

// Build number "26121958" becomes 12195: without the year and the last digit.
static Value BuildOf(const std::string& number)
{
    // A number of any other length is parsed whole: "1042" stays 1042.
    return engine::ParseNumber<int>(number.size() == 8 ? number.substr(2, 5) : number);
}

// Android version "14.0.1" becomes 10140: 10000 for Android plus "14.0" without the dot.
static Value SystemOf(const std::string& version)
{
    constexpr int Android = 10000;
    const size_t dot = version.find('.');
    // The end of the second group of digits, or of the first if there is no dot: "14" becomes
    // 10014.
    const size_t next = version.find_first_not_of("0123456789", dot == version.npos ? 0 : dot + 1);
    std::string digits = version.substr(0, next);
    std::erase(digits, '.');
    const Value number = engine::ParseNumber<int>(digits);
    return number ? Value(Android + *number) : std::nullopt;
}

static int LifetimeOf(int days)
{
    static constexpr int steps[] = {0, 1, 2, 3, 4, 5, 6, 14, 30, 60, 90, 120, 180};
    // Rounds up to the next step: 7 days become 14, and 14 stay 14. Beyond the last step, 200 days
    // become 180.
    const int* step = std::ranges::lower_bound(steps, days);
    return step == std::end(steps) ? 180 : *step;
}

static int NetworkOf(const std::string& name)
{
    static const std::map<std::string, int> numbers{{"wifi", 1},         {"mobile", 2},   {"ethernet", 3},
                                                    {"bluetooth", 4},    {"wifi-vpn", 9}, {"mobile-vpn", 10},
                                                    {"ethernet-vpn", 11}};
    auto number = numbers.find(name);
    return number == numbers.end() ? 0 : number->second;
}

// Country code "US" becomes 2119: U is the 21st letter, S the 19th.
static Value CountryOf(const std::string& code)
{
    const std::string letters = engine::ToUpperAscii(code);
    if (letters.size() != 2 || !std::ranges::all_of(letters, [](char c) { return c >= 'A' && c <= 'Z'; }))
        return {};
    // The factor 100 leaves two digits for the second letter, so no two countries share a number.
    return (letters[0] - 'A' + 1) * 100 + letters[1] - 'A' + 1;
}

static Value PaidRecently()
{
    // 1 for 0 to 2 days, 0 from 3 days on. Without a number of days the segment is left out, which
    // differs from 0.
    const Value days = AdImpressionController::GetFbAdRevenueTotalDays();
    return days ? Value(*days < 3) : std::nullopt;
}

// Reads a user property that KivoAnalytics has stored.
static int UserProperty(const std::string& name)
{
    const std::string stored = AppProperty::Get({name, "user_property", "user_property"}, "-1");
    // A property that is missing or isn't a number gives -1, so segments 13 and 14 are always
    // present.
    return engine::ParseNumber<int>(stored).value_or(-1);
}

std::vector<std::pair<int, std::vector<int>>> CreateSegments()
{
    const KivoSettings& settings = KivoSettings::Instance();
    const KivoDeviceInfo device = PlatformUtils::GetDeviceInfo();
    constexpr int PaidUser = 0; // there are no in-app purchases
    const std::pair<int, Value> candidates[] = {
        {6, BuildOf(settings.BuildNumber.Get())},
        {7, SystemOf(device.OSVersion)},
        {8, PaidUser},
        {9, LifetimeOf(settings.LifetimeDays)},
        {10, NetworkOf(NetworkUtils::Instance().CurrentNetworkName())},
        {11, PaidRecently()},
        {12, CountryOf(device.CountryCode)},
        {13, UserProperty("b_play")},
        {14, UserProperty("b_level")}};
    std::vector<std::pair<int, std::vector<int>>> segments;
    // Tests whether there is a value, not whether it is zero: segment 8 is sent with its 0.
    for (const auto& [key, value] : candidates)
        if (value)
            segments.push_back({key, {*value}});
    return segments;
}

} // namespace sdk
