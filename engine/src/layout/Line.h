#pragma once

#include "engine/tree/Node.h"

namespace engine
{

void LayOutLine(Node& node, const std::vector<Node*>& children); // in a row or a column

void PutAt(Node& child, Vec2 corner); // moves its lower left corner there, relative to the parent's pivot

} // namespace engine
