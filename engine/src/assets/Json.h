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

// Throws what is wrong with the text, with line and column.
Json ParseJson(const std::string& text);

// For a value of another kind than is `wanted`: a "number", a "colour".
[[noreturn]] void ThrowMisfit(const Json& json, std::string_view wanted);

// The number that is written with the shortest digits of this one: 0.1 instead of 0.10000000149011612.
double Shortened(float number);

} // namespace engine
