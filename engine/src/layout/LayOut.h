#pragma once

#include "engine/core/Node.h"

namespace engine
{

void LayOut(Node& node); // the whole branch

void Hug(Node& node, Vec2 size); // where it hugs that

} // namespace engine
