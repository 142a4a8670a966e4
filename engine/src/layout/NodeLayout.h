#pragma once

#include "engine/tree/Node.h"

namespace engine
{

void LayOut(Node& node); // and everything below it

void FitToContent(Node& node, Vec2 size); // resizes it to its content, if fitsWidth or fitsHeight is set

} // namespace engine
