#pragma once

#include "engine/core/Rect.h"
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace app
{

// What the command line says.
struct Options
{
    std::string script; // a file
    bool headless = false;
    std::string dataFolder; // empty: the usual place
    std::optional<unsigned> seed;
    std::optional<long long> unixMs; // at which the clocks start
    engine::Vec2 screen{1080, 2340}; // in pixels, and so the safe area
    engine::Edges safeArea;
    float dpi = 440;
    std::string language; // empty: the user's own
    float speed = 1;
    std::map<std::string, std::string> launchArgs; // for the SDK: --kivo_debug=true
    bool help = false;

    // The machine's clock says nothing where hours pass in a moment.
    bool HasOwnClock() const { return unixMs || headless; }
};

// Throws a std::invalid_argument that tells the user what is wrong.
Options ReadOptions(const std::vector<std::string>& arguments);

std::string HelpText();
std::string HelpLine(std::string usage, const std::string& meaning);

} // namespace app
