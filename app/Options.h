#pragma once

#include "engine/values/Rect.h"
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace app
{

// The parsed command line.
struct Options
{
    std::string script; // path of the script to run; empty: none
    bool headless = false;
    std::string dataFolder; // empty: a default, see DataFolder
    std::optional<unsigned> seed;
    std::optional<long long> unixMs; // initial date and time; none: now
    engine::Vec2 screen{1080, 2340}; // in pixels, like safeArea
    engine::Edges safeArea;
    std::optional<float> dpi; // none: typical for the shape of the screen
    std::string language;     // empty: the system's language, or "en" if headless
    float speed = 1;
    std::map<std::string, std::string> launchArgs; // arguments for the SDK: --kivo_debug=true
    bool help = false;

    // Whether date and time advance with the frames instead of following the system clock, as a headless run
    // simulates hours within seconds.
    bool HasOwnClock() const { return unixMs || headless; }
};

// Throws a std::invalid_argument that tells the user what is wrong.
Options ParseOptions(const std::vector<std::string>& arguments);

std::string HelpText();
std::string HelpLine(std::string usage, const std::string& description);

} // namespace app
