#pragma once

#include "engine/core/Node.h"

namespace engine
{

// The branch that a template describes, outside of the scene and only there to be copied. It is made once.
const Node& PatternOf(const std::string& path);

void ForgetTemplates();

} // namespace engine
