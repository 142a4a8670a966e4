#pragma once

#include "engine/assets/Data.h"
#include <nlohmann/json.hpp>

namespace engine
{

using Json = nlohmann::ordered_json;

class Data : public Json
{
};

inline const Data& AsData(const Json& json)
{
    return reinterpret_cast<const Data&>(json);
}

// Throws std::runtime_error, with line and column, if the text is invalid, too deeply nested or too large.
Json ParseJson(const std::string& text);

// Throws a type mismatch error; `wanted` is the expected type, such as "number" or "list".
[[noreturn]] void ThrowTypeMismatch(const Json& json, std::string_view wanted);

// Converts to the double with the fewest digits, so that 0.1f is written as 0.1, not 0.10000000149011612.
double ShortestDouble(float number);

} // namespace engine
