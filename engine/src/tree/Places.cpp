#include "Engine.h"
#include <cmath>

namespace engine
{

static Vec2 Turn(Vec2 v, float degrees)
{
    float a = degrees * 3.14159265f / 180;
    return {v.x * std::cos(a) - v.y * std::sin(a), v.x * std::sin(a) + v.y * std::cos(a)};
}

Vec2 Engine::HookOf(const Node& node) // where its position counts from, seen from the parent's pivot
{
    if (!node.Parent())
        return {};
    Rect area = node.Parent()->Area();
    Vec2 at{Mix(node.anchor.min.x, node.anchor.max.x, node.pivot.x),
            Mix(node.anchor.min.y, node.anchor.max.y, node.pivot.y)};
    return {Mix(area.min.x, area.max.x, at.x), Mix(area.min.y, area.max.y, at.y)};
}

Vec2 Node::ToWorld(Vec2 local) const
{
    Vec2 up = Turn({local.x * scale * (mirrored ? -1 : 1), local.y * scale}, rotation) + position +
              Engine::HookOf(*this);
    return _tree->parent ? _tree->parent->ToWorld(up) : up;
}

Vec2 Node::ToLocal(Vec2 world) const
{
    Vec2 up = _tree->parent ? _tree->parent->ToLocal(world) : world;
    Vec2 local = Turn(up - position - Engine::HookOf(*this), -rotation);
    return {local.x / (scale * (mirrored ? -1 : 1)), local.y / scale};
}

Vec2 Node::WorldPosition() const
{
    return ToWorld({});
}

void Node::SetWorldPosition(Vec2 world)
{
    position = (_tree->parent ? _tree->parent->ToLocal(world) : world) - Engine::HookOf(*this);
}

static Vec2 Span(const Node& node) // what its anchor gives it
{
    Vec2 outer = node.Parent() ? node.Parent()->Area().Size() : Vec2{};
    return {outer.x * (node.anchor.max.x - node.anchor.min.x),
            outer.y * (node.anchor.max.y - node.anchor.min.y)};
}

Rect Node::Area() const
{
    Vec2 full = size + Span(*this);
    Vec2 min{-pivot.x * full.x, -pivot.y * full.y};
    return {min, min + full};
}

void Node::SetWidth(float width)
{
    size.x = width - Span(*this).x;
}

void Node::SetHeight(float height)
{
    size.y = height - Span(*this).y;
}

Edges Node::Margins() const
{
    Vec2 min = position - Vec2{size.x * pivot.x, size.y * pivot.y};
    Vec2 max = min + size;
    return {min.x, min.y, -max.x, -max.y};
}

void Node::SetMargins(Edges margins)
{
    size = {-margins.left - margins.right, -margins.bottom - margins.top};
    position = Vec2{margins.left, margins.bottom} + Vec2{size.x * pivot.x, size.y * pivot.y};
}

} // namespace engine
