#pragma once

#include "engine/core/Node.h"

namespace engine
{

void LayOut(Node& node); // the whole branch

} // namespace engine
