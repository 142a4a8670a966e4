/*
 * Works out where a node lies on the canvas from its position, size, anchor, pivot, scale and
 * rotation. GeometryIn does one level, and GeometryOf repeats it from the root down. Nothing is
 * cached, so a question about world points walks up through the parents again. The setters run the
 * same sums backwards and change the node's own fields.
 */
#include "tree/NodeGeometry.h"
#include "Engine.h"
#include <algorithm>
#include <array>
#include <cmath>

namespace engine
{

constexpr float Degrees = 57.2957795f; // per radian

static Vec2 Times(Vec2 a, Vec2 b)
{
    return {a.x * b.x, a.y * b.y};
}

// Solves x * a + y * b = point - at by Cramer's rule. With the axes 2, 0 and 0, 4 and `at` 10, 10,
// the point 14, 18 becomes 4, 8, then 16, 16 over the determinant 8, which is 2, 2.
Vec2 Transform::Inverse(Vec2 point) const
{
    Vec2 p = point - at;
    float determinant = Determinant();
    if (determinant == 0)
        return {};
    return Vec2{p.x * y.y - p.y * y.x, p.y * x.x - p.x * x.y} / determinant;
}

Vec2 UnitVector(float degrees)
{
    float angle = degrees / Degrees;
    return {std::cos(angle), std::sin(angle)};
}

// The size of the anchor's area in the parent.
static Vec2 AnchorSizeIn(Vec2 parent, const Node& node)
{
    return Times(parent, node.anchor.max - node.anchor.min);
}

static Vec2 AnchorSizeOf(const Node& node)
{
    // A point anchor gives no size. Asking the parent anyway would walk further up, as its Area
    // may depend on its own parent.
    bool isPoint = node.anchor.min == node.anchor.max;
    return isPoint || !Engine::ParentOf(node) ? Vec2{}
                                              : AnchorSizeIn(Engine::ParentOf(node)->Area().Size(), node);
}

static Rect AreaOf(Vec2 size, Vec2 pivot)
{
    Vec2 min = Times(size, pivot) * -1;
    return {min, min + size};
}

static Vec2 AnchorPointIn(const Rect& parent, const Node& node)
{
    // The pivot picks a point within a stretched anchor: from 0.2 to 0.6 with a pivot of 0.5 gives
    // 0.4 of the parent's size.
    Vec2 part = node.anchor.min + Times(node.anchor.max - node.anchor.min, node.pivot);
    return parent.min + Times(parent.Size(), part);
}

Vec2 AnchorPointOf(const Node& node)
{
    return Engine::ParentOf(node) ? AnchorPointIn(Engine::ParentOf(node)->Area(), node) : Vec2{};
}

NodeGeometry GeometryIn(const NodeGeometry& parent, const Node& node)
{
    Vec2 right = node.rotation == 0 ? Vec2{1, 0} : UnitVector(node.rotation), up{-right.y, right.x};
    // Mirroring flips the x axis alone, so the sign of the determinant tells it and `up` still
    // tells the rotation.
    Transform toParent{right * (node.mirrored ? -node.scale : node.scale), up * node.scale,
                       node.position + AnchorPointIn(parent.area, node)};
    return {parent.toWorld * toParent,
            AreaOf(node.size + AnchorSizeIn(parent.area.Size(), node), node.pivot)};
}

static NodeGeometry ParentGeometry(const Node& node)
{
    return Engine::ParentOf(node) ? GeometryOf(*Engine::ParentOf(node)) : NodeGeometry{};
}

NodeGeometry GeometryOf(const Node& node)
{
    return GeometryIn(ParentGeometry(node), node);
}

// ---------------------------------------------------------------- Node.h

Rect Node::Area() const
{
    return AreaOf(size + AnchorSizeOf(*this), pivot);
}

Vec2 Node::ToWorld(Vec2 local) const
{
    return GeometryOf(*this).toWorld(local);
}

Vec2 Node::ToLocal(Vec2 world) const
{
    return GeometryOf(*this).toWorld.Inverse(world);
}

Rect Node::WorldArea() const
{
    const auto [min, max] = Area();
    // After a rotation any corner may be the outermost, so all four are needed.
    const std::array corners{ToWorld(min), ToWorld({min.x, max.y}), ToWorld(max), ToWorld({max.x, min.y})};
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
    const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec2::y);
    return {{left.x, bottom.y}, {right.x, top.y}};
}

Vec2 Node::WorldPosition() const
{
    return GeometryOf(*this).toWorld.at;
}

void Node::SetWorldPosition(Vec2 world)
{
    NodeGeometry parent = ParentGeometry(*this);
    position = parent.toWorld.Inverse(world) - AnchorPointIn(parent.area, *this);
}

void Node::ReparentInPlace(Ref<Node> parent)
{
    // Must be read before Reparent, which changes the parents that it is worked out from.
    Transform oldToWorld = GeometryOf(*this).toWorld;
    Reparent(parent);
    Transform parentToWorld = GeometryOf(*parent).toWorld;
    SetWorldPosition(oldToWorld.at);
    if (oldToWorld.Determinant() == 0 || parentToWorld.Determinant() == 0)
        return;
    // Inverse subtracts `at`, so adding it first leaves a pure direction. A result of -2, 0 means
    // scale 2 and rotation 90.
    Vec2 up = parentToWorld.Inverse(oldToWorld.y + parentToWorld.at);
    scale = Length(up);
    rotation = std::atan2(-up.x, up.y) * Degrees;
    mirrored = (oldToWorld.Determinant() < 0) != (parentToWorld.Determinant() < 0);
}

void Node::SetWidth(float width)
{
    // `size` is added to the anchor's share: a width of 300 in an anchor area of 400 stores -100.
    size.x = width - AnchorSizeOf(*this).x;
}

void Node::SetHeight(float height)
{
    size.y = height - AnchorSizeOf(*this).y;
}

Edges Node::Margins() const
{
    // The pivot's share of the anchor area cancels out, so the parent isn't needed. Width -30,
    // pivot 0.5 and x 5 give margins of 20 left and 10 right.
    Vec2 min = position - Times(size, pivot);
    Vec2 max = min + size;
    return {min.x, min.y, -max.x, -max.y};
}

void Node::SetMargins(Edges margins)
{
    size = {-margins.left - margins.right, -margins.bottom - margins.top};
    position = Vec2{margins.left, margins.bottom} + Times(size, pivot);
}

} // namespace engine
