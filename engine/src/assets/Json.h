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

} // namespace engine
