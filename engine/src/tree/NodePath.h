#pragma once

#include "engine/tree/Node.h"

namespace engine
{

std::string PathOf(const Node& node);     // "Home/Shop", without the root
std::string TemplateOf(const Node& node); // path of the template that it was made from

} // namespace engine
