#pragma once

#include "engine/core/Node.h"
#include "tree/Transform.h"

namespace engine
{

// The transform and the size of a node on the canvas.
struct Place
{
    Transform toWorld; // from local points, which are relative to its pivot
    Rect area;         // see Node::Area

    bool Contains(Vec2 world) const { return toWorld.Size() != 0 && area.Contains(toWorld.Inverse(world)); }
};

Place PlaceOf(const Node& node);
Place PlaceIn(const Place& parent, const Node& node);
Vec2 AnchorPointOf(const Node& node); // where Node::position is 0, 0, relative to the parent's pivot

} // namespace engine
