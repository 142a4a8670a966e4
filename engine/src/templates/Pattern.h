#pragma once

#include "engine/core/Node.h"

namespace engine
{

// What a template describes: a branch outside of the scene that is only there to be copied. It is made once.
const Node& PatternOf(const std::string& path);

void ForgetTemplates();

} // namespace engine
