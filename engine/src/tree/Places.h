#pragma once

#include "engine/core/Node.h"
#include "tree/Transform.h"

namespace engine
{

// Where a node lies on the canvas.
struct Place
{
    Transform toWorld; // from points that are seen from its pivot
    Rect area;         // Node::Area

    bool Contains(Vec2 world) const { return toWorld.Size() != 0 && area.Contains(toWorld.Inverse(world)); }
};

Place PlaceOf(const Node& node);
Place PlaceIn(const Place& parent, const Node& node);
Vec2 HookOf(const Node& node); // where its position counts from, seen from the pivot of its parent

} // namespace engine
