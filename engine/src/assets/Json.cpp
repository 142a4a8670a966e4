#include "assets/Json.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace engine
{

// Maximum nesting depth. Values are read recursively, so deeper input could overflow the stack.
static constexpr int MaxLevels = 500;

// Maximum for all objects together. Each member is compared with all before it in its object, so one with
// 10,000 members takes 50 million comparisons.
static constexpr long long MaxComparisons = 100'000'000;

static std::string LineAndColumn(const std::string& text, size_t at)
{
    std::string before = text.substr(0, at);
    return "line " + std::to_string(1 + std::count(before.begin(), before.end(), '\n')) + ", column " +
           std::to_string(before.size() - (before.rfind('\n') + 1) + 1);
}

static void CheckLimits(const std::string& text)
{
    int level = 0;
    std::array<int, MaxLevels + 1> members{}; // per nesting level
    long long comparisons = 0;
    bool isQuoted = false;
    for (size_t i = 0; i < text.size(); ++i)
    {
        char letter = text[i];
        if (isQuoted && letter == '\\')
            ++i;
        else if (letter == '"')
            isQuoted = !isQuoted;
        else if (isQuoted)
            continue;
        else if (letter == '[' || letter == '{')
        {
            if (++level > MaxLevels)
                throw std::runtime_error(LineAndColumn(text, i) + ": nested too deeply");
            members[size_t(std::max(level, 0))] = 0;
        }
        else if (letter == ']' || letter == '}')
            --level;
        else if (letter == ':' && (comparisons += ++members[size_t(std::max(level, 0))]) > MaxComparisons)
            throw std::runtime_error(LineAndColumn(text, i) + ": too many members");
    }
}

// Cuts off the library's prefix: "[json.exception.parse_error.101] parse error at line 1, column 2: ...", and
// at the end the text that it read last, which may be secret.
static std::string Shortened(std::string_view error)
{
    error = error.substr(0, error.find("; last read"));
    size_t start = error.find("line ");
    return std::string(error.substr(start == error.npos ? error.find("] ") + 2 : start));
}

Json ParseJson(const std::string& text)
{
    CheckLimits(text);
    try
    {
        return Json::parse(text);
    }
    catch (const Json::exception& error)
    {
        throw std::runtime_error(Shortened(error.what()));
    }
}

void ThrowTypeMismatch(const Json& json, std::string_view wanted)
{
    std::string found = json.is_array()    ? "a list"
                        : json.is_object() ? "a record"
                                           : json.dump(-1, ' ', false, Json::error_handler_t::replace);
    throw std::runtime_error(found + " is no " + std::string(wanted));
}

double ShortestDouble(float number)
{
    if (!std::isfinite(number))
        return number;
    char digits[32];
    double written = 0;
    std::from_chars(digits, std::to_chars(digits, std::end(digits), number).ptr, written);
    return float(written) == number ? written : number; // can round to the adjacent float: 7.038531e-26
}

} // namespace engine
