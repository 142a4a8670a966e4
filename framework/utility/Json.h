#pragma once

#include "engine/assets/Data.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include <optional>

// Converts structs to and from compact JSON. Their members are listed in `Fields`, see engine/assets/Data.h.
namespace game::Utility::Json
{

template <class Value> std::string Serialize(const Value& value)
{
    return ToJson(value);
}

// Returns nullopt and logs the error if the text is not valid.
template <class Value> std::optional<Value> Deserialize(const std::string& text)
{
    Value value{};
    std::string error = FromJson(text, value).error;
    if (error.empty())
        return value;
    LogKit::E("Json Deserialize Error : " + error);
    return {};
}

} // namespace game::Utility::Json
