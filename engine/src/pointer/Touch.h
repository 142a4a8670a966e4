#pragma once

#include "engine/core/Node.h"

namespace engine
{

// A finger that is down.
struct Touch
{
    Pointer pointer;
    Ref<Node> presser, dragger;
    bool inside = true;
    bool isDrag = false; // of another node
};

} // namespace engine
