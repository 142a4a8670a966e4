#pragma once

#include "engine/core/Node.h"

namespace engine
{

void LayOut(Node& node); // and everything below it

void Hug(Node& node, Vec2 size); // resizes it to its content, if hugsWidth or hugsHeight is set

} // namespace engine
