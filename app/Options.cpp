/*
 * Turns command line arguments into an Options value and writes the help for them, both from the
 * one table AllOptions. ParseOptions looks an argument up there, takes the next argument as its
 * value if the option wants one, and calls the option's parse function. The converters above the
 * table throw only a description of what they want, and ParseOptions builds the full message
 * around it. Arguments for the SDK bypass the table.
 */
#include "app/Options.h"

#include "app/Numbers.h"
#include "engine/values/Texts.h"
#include <algorithm>
#include <cctype>
#include <ctime>
#include <stdexcept>

namespace app
{

static engine::Vec2 ToScreen(const std::string& text)
{
    auto size = ToPair(text, 'x');
    // Both sides must lie between 100 and 8192, so the shorter is held against the lower limit and
    // the longer against the upper one.
    if (!size || std::min(size->x, size->y) < 100 || std::max(size->x, size->y) > 8192)
        throw std::invalid_argument("a size in pixels, like 1080x2340");
    return *size;
}

static engine::Edges ToSafeArea(const std::string& text)
{
    auto edges = ToPair(text, ',');
    if (!edges || edges->x < 0 || edges->y < 0)
        throw std::invalid_argument("the pixels at the top and bottom, like 90,60");
    // The user gives the top first: "90,60" is a top of 90 and a bottom of 60.
    return {.bottom = edges->y, .top = edges->x};
}

static float ToPositive(const std::string& text)
{
    auto number = ToNumber(text);
    if (!number || *number <= 0)
        throw std::invalid_argument("a number above 0");
    return *number;
}

static unsigned ToSeed(const std::string& text)
{
    const std::optional<unsigned> seed = engine::ParseNumber<unsigned>(text);
    if (!seed)
        throw std::invalid_argument("a whole number from 0 to 4294967295");
    return *seed;
}

static std::string ToLanguage(const std::string& text)
{
    // isalpha is undefined for negative values other than EOF, which a plain char can have, hence
    // unsigned char.
    auto fits = [](unsigned char letter) { return std::isalpha(letter) || letter == '-'; };
    if (text.size() < 2 || !std::ranges::all_of(text, fits))
        throw std::invalid_argument("a language code, like en or zh-Hant");
    return text;
}

// Parses a date in local time, or in UTC if it ends with "Z".
static long long ToUnixMs(std::string text)
{
    bool utc = text.ends_with('Z');
    if (utc)
        text.pop_back();
    // A pattern counts only if it consumes the whole text: for 2024-05-31T18:30 the first stops at
    // the T and the second matches.
    for (const char* pattern : {"%Y-%m-%d", "%Y-%m-%dT%H:%M", "%Y-%m-%dT%H:%M:%S"})
    {
        // A negative tm_isdst lets mktime find out itself whether daylight saving time applies on
        // that date.
        std::tm date{.tm_isdst = -1};
        const char* end = strptime(text.c_str(), pattern, &date);
        int day = date.tm_mday;
        if (!end || *end)
            continue;
        std::time_t seconds = utc ? timegm(&date) : std::mktime(&date);
        if (date.tm_mday == day) // mktime turns February 30 into a day in March
            return seconds * 1000LL;
    }
    throw std::invalid_argument("a date like 2024-05-31 or 2024-05-31T18:30");
}

// One row of the table of options. An empty value means a switch that takes no argument; otherwise
// value is the placeholder shown in help and errors.
struct Option
{
    std::string name, value, description;
    void (*parse)(Options& options, const std::string& value);
};

static const std::vector<Option> AllOptions{
    {"--script", "FILE", "runs the commands in FILE, see below",
     [](Options& options, const std::string& value) { options.script = value; }},
    {"--headless", "", "runs without a window and as fast as possible",
     [](Options& options, const std::string&) { options.headless = true; }},
    {"--data", "DIR", "folder for saved data",
     [](Options& options, const std::string& value) { options.dataFolder = value; }},
    {"--seed", "N", "random seed: the same N deals the same boards",
     [](Options& options, const std::string& value) { options.seed = ToSeed(value); }},
    {"--time", "DATE", "date and time at the start, like 2024-05-31T18:30 (default: now)",
     [](Options& options, const std::string& value) { options.unixMs = ToUnixMs(value); }},
    {"--screen", "WxH", "screen size in pixels (default: 1080x2340)",
     [](Options& options, const std::string& value) { options.screen = ToScreen(value); }},
    {"--safe-area", "TOP,BOTTOM", "height of the notch and the home bar in pixels (default: 0,0)",
     [](Options& options, const std::string& value) { options.safeArea = ToSafeArea(value); }},
    {"--dpi", "N", "pixels per inch (default: 440, or 220 for a tablet)",
     [](Options& options, const std::string& value) { options.dpi = ToPositive(value); }},
    {"--lang", "CODE", "language, like en or zh-Hant (default: the system's, or en if headless)",
     [](Options& options, const std::string& value) { options.language = ToLanguage(value); }},
    {"--speed", "X", "game speed, like 2 or 0.5 (default: 1)",
     [](Options& options, const std::string& value) { options.speed = ToPositive(value); }},
    {"--help", "", "prints this help", [](Options& options, const std::string&) { options.help = true; }},
};

static const Option& Find(const std::string& name)
{
    for (const Option& option : AllOptions)
        if (option.name == name)
            return option;
    throw std::invalid_argument("there is no " + name + ", see --help");
}

Options ParseOptions(const std::vector<std::string>& arguments)
{
    Options options;
    for (auto argument = arguments.begin(); argument != arguments.end(); ++argument)
    {
        // --kivo_debug=true is stored as kivo_debug with the value true, without the two dashes.
        // Only these arguments use an equals sign; the table's options expect their value as the
        // next argument.
        if (size_t equals = argument->find('=');
            argument->starts_with("--kivo_") && equals != std::string::npos)
        {
            options.launchArgs[argument->substr(2, equals - 2)] = argument->substr(equals + 1);
            continue;
        }
        const Option& option = Find(*argument);
        std::string value;
        if (!option.value.empty())
        {
            if (++argument == arguments.end() || argument->empty()) // empty: an unset variable in a script
                throw std::invalid_argument(option.name + " needs " + option.value);
            value = *argument;
        }
        try
        {
            option.parse(options, value);
        }
        catch (const std::invalid_argument& wanted)
        {
            // Completes the converter's words, such as: --speed needs a number above 0, not '-1'.
            throw std::invalid_argument(option.name + " needs " + wanted.what() + ", not '" + value + "'");
        }
    }
    return options;
}

std::string HelpLine(std::string usage, const std::string& description)
{
    // Aligns the descriptions in one column. resize also cuts, so a usage longer than 24
    // characters would lose its end.
    usage.resize(24, ' ');
    return "  " + usage + description + "\n";
}

std::string HelpText()
{
    std::string text = "Usage: ./play [OPTION]...\n\n";
    for (const Option& option : AllOptions)
        text += HelpLine(option.name + " " + option.value, option.description);
    return text;
}

} // namespace app
