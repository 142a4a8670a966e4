/*
 * Computes the place of a node on the canvas, which is a transform and an area around its pivot,
 * and moves nodes by canvas points. PlaceOf asks for the parent's place first and hands it to
 * PlaceIn, so a caller that already has the parent's place can use PlaceIn and save the climb.
 * Area needs no transforms, just the sizes of the parents as far as stretched anchors depend on
 * them.
 */
#include "tree/Places.h"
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

Vec2 Transform::Inverse(Vec2 point) const
{
    Vec2 p = point - at;
    // Size() serves as the signed determinant here. At 0 the axes span no area and there is
    // nothing to divide by, so the result is 0, 0.
    float size = Size();
    return size == 0 ? Vec2{} : Vec2{(p.x * y.y - p.y * y.x) / size, (p.y * x.x - p.x * x.y) / size};
}

// The size of the anchor's area in the parent.
static Vec2 SpanIn(Vec2 parent, const Node& node)
{
    return Times(parent, node.anchor.max - node.anchor.min);
}

static Vec2 SpanOf(const Node& node)
{
    bool isPoint = node.anchor.min == node.anchor.max;
    return isPoint || !Engine::ParentOf(node) ? Vec2{} : SpanIn(Engine::ParentOf(node)->Area().Size(), node);
}

static Rect AreaOf(Vec2 size, Vec2 pivot)
{
    // Puts the pivot at 0, 0: a width of 100 with a pivot of 0.25 reaches from -25 to 75.
    Vec2 min = Times(size, pivot) * -1;
    return {min, min + size};
}

static Vec2 HookIn(const Rect& parent, const Node& node)
{
    Vec2 part = node.anchor.min + Times(node.anchor.max - node.anchor.min, node.pivot);
    return parent.min + Times(parent.Size(), part);
}

Vec2 AnchorPointOf(const Node& node)
{
    return Engine::ParentOf(node) ? HookIn(Engine::ParentOf(node)->Area(), node) : Vec2{};
}

Place PlaceIn(const Place& parent, const Node& node)
{
    float angle = node.rotation / Degrees;
    Vec2 side = angle == 0 ? Vec2{1, 0} : Vec2{std::cos(angle), std::sin(angle)};
    // This is `side` turned by 90 degrees, so the axes stay at right angles.
    Vec2 up{-side.y, side.x};
    Transform toParent{side * (node.mirrored ? -node.scale : node.scale), up * node.scale,
                       node.position + HookIn(parent.area, node)};
    // node.size comes on top of the anchor's span, so a negative size makes the node smaller than
    // that span.
    return {parent.toWorld * toParent, AreaOf(node.size + SpanIn(parent.area.Size(), node), node.pivot)};
}

static Place OuterPlace(const Node& node)
{
    return Engine::ParentOf(node) ? PlaceOf(*Engine::ParentOf(node)) : Place{};
}

Place PlaceOf(const Node& node)
{
    return PlaceIn(OuterPlace(node), node);
}

// ---------------------------------------------------------------- Node.h

Rect Node::Area() const
{
    return AreaOf(size + SpanOf(*this), pivot);
}

Vec2 Node::ToWorld(Vec2 local) const
{
    return PlaceOf(*this).toWorld(local);
}

Vec2 Node::ToLocal(Vec2 world) const
{
    return PlaceOf(*this).toWorld.Inverse(world);
}

Rect Node::WorldArea() const
{
    const auto [min, max] = Area();
    const std::array corners{ToWorld(min), ToWorld({min.x, max.y}), ToWorld(max), ToWorld({max.x, min.y})};
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
    const auto [bottom, top] = std::ranges::minmax(corners, {}, &Vec2::y);
    return {{left.x, bottom.y}, {right.x, top.y}};
}

Vec2 Node::WorldPosition() const
{
    return PlaceOf(*this).toWorld.at;
}

void Node::SetWorldPosition(Vec2 world)
{
    // Undoes PlaceIn: the world point goes into the parent's space, and the hook that PlaceIn adds
    // is taken off.
    Place outer = OuterPlace(*this);
    position = outer.toWorld.Inverse(world) - HookIn(outer.area, *this);
}

void Node::ReparentInPlace(Ref<Node> parent)
{
    Transform place = PlaceOf(*this).toWorld;
    Reparent(parent);
    Transform outer = PlaceOf(*parent).toWorld;
    SetWorldPosition(place.at);
    // The position is set by now. Scale, rotation and mirroring can't be worked out from a
    // flattened transform, so they stay as they are.
    if (place.Size() == 0 || outer.Size() == 0)
        return;
    Vec2 up = outer.Inverse(place.y + outer.at);
    scale = Length(up);
    // `up` is -sin, cos times the scale, so these arguments give back the angle. It is the axis
    // that mirroring leaves alone.
    rotation = std::atan2(-up.x, up.y) * Degrees;
    // The node itself must be mirrored exactly if its old transform and the new parent differ in
    // sign.
    mirrored = (place.Size() < 0) != (outer.Size() < 0);
}

void Node::SetWidth(float width)
{
    size.x = width - SpanOf(*this).x;
}

void Node::SetHeight(float height)
{
    size.y = height - SpanOf(*this).y;
}

Edges Node::Margins() const
{
    Vec2 min = position - Times(size, pivot);
    Vec2 max = min + size;
    return {min.x, min.y, -max.x, -max.y};
}

void Node::SetMargins(Edges margins)
{
    // The size must be set first, as the position depends on it. Margins of 20 left and 10 right
    // give width -30, and with a pivot of 0.5 x becomes 20 - 15 = 5.
    size = {-margins.left - margins.right, -margins.bottom - margins.top};
    position = Vec2{margins.left, margins.bottom} + Times(size, pivot);
}

} // namespace engine
