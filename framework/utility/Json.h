#pragma once

#include "engine/assets/Data.h"
#include "framework/core/LogKit.h"
#include "framework/core/Names.h"
#include <optional>

// Records as compact JSON, under the names that they give their members; see engine/assets/Data.h.
namespace game::Utility::Json
{

template <class Value> std::string Serialize(const Value& value)
{
    return ToJson(value);
}

// None when the text makes no sense, which is logged.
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
