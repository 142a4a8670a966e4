#pragma once

#include "engine/tree/Node.h"

namespace engine
{

// Returns the prototype of a template: a cached branch outside of the scene, which AddTemplate copies.
const Node& PrototypeOf(const std::string& path);

void ClearTemplateCache();

} // namespace engine
