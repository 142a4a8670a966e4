#pragma once

#include "engine/tree/Node.h"
#include "tree/Transform.h"

namespace engine
{

// The transform and the size of a node on the canvas.
struct NodeGeometry
{
    Transform toWorld; // from local points, which are relative to its pivot
    Rect area;         // see Node::Area

    bool Contains(Vec2 world) const
    {
        return toWorld.Determinant() != 0 && area.Contains(toWorld.Inverse(world));
    }
};

NodeGeometry GeometryOf(const Node& node);
NodeGeometry GeometryIn(const NodeGeometry& parent, const Node& node);
Vec2 AnchorPointOf(const Node& node); // where Node::position is 0, 0, relative to the parent's pivot

} // namespace engine
