#pragma once

#include "engine/core/Node.h"

namespace engine
{

std::string PathOf(const Node& node);     // "Home/Shop", from below the root
std::string TemplateOf(const Node& node); // that it has come with

} // namespace engine
