#include "engine/ui/Scroll.h"

#include "engine/tree/Scene.h"
#include "tree/Tree.h"
#include <algorithm>
#include <cmath>

namespace engine
{

static constexpr float Friction = 2.5f; // a fling goes as far as its speed would take it in 0.4 s
static constexpr float Spring = 14;     // returns from overscroll in 0.4 s
static constexpr float Slowest = 50;    // units per second; below that, releasing the finger is no fling

Scroll::Scroll()
{
    Scene::PointerPressed().Connect(this, &Scroll::OnPressed);
    Scene::Wheel().Connect(this, &Scroll::OnWheel);
    node.dragged.Connect(this, &Scroll::OnDragged);
}

float Scroll::MaxOffset() const
{
    return std::max(0.f, Along(_content->Area().Size() - node.Area().Size()));
}

// ---------------------------------------------------------------- input

bool Scroll::IsUnder(Vec2 world) const
{
    const Ref<Node> hit = Scene::HitTest(world);
    return hit && IsInBranch(*hit, node);
}

void Scroll::OnPressed(Pointer pointer)
{
    if (!IsUnder(pointer.at))
        return;
    _isHeld = true;
    _moved = _speed = 0;
    _target.reset();
}

// How far the pointer has moved in the coordinates of this node, which may be mirrored or scaled.
Vec2 Scroll::MovementOf(const Pointer& pointer) const
{
    return node.ToLocal(pointer.at) - node.ToLocal(pointer.at - pointer.moved);
}

void Scroll::OnDragged(Pointer pointer)
{
    if (!enabled)
        return;
    const Vec2 moved = MovementOf(pointer);
    float by = _sideways ? -moved.x : moved.y;
    _moved += by;
    Move(by);
}

void Scroll::OnWheel(Pointer wheel)
{
    if (!enabled || !IsUnder(wheel.at))
        return;
    const Vec2 moved = MovementOf(wheel);
    float by = _sideways && moved.x != 0 ? -moved.x : moved.y;
    GlideTo(std::clamp(_target.value_or(offset) + by, 0.f, MaxOffset()));
}

// ---------------------------------------------------------------- movement

void Scroll::JumpTo(float to)
{
    _target.reset();
    _speed = _overscroll = 0;
    offset = std::clamp(to, 0.f, MaxOffset());
    Place();
}

void Scroll::GlideTo(float to, float rate)
{
    _isHeld = false; // may be called by a tap on a child, before the finger is released
    _target = to;
    _glideRate = rate;
}

void Scroll::ScrollTo(Ref<Node> child)
{
    node.LayOutNow();
    Rect area = child->Area(), window = node.Area();
    Vec2 min = node.ToLocal(child->ToWorld(area.min)), max = node.ToLocal(child->ToWorld(area.max));
    float by = _sideways ? std::max(0.f, max.x - window.max.x) + std::min(0.f, min.x - window.min.x)
                         : std::max(0.f, window.min.y - min.y) + std::min(0.f, window.max.y - max.y);
    JumpTo(offset + by);
}

void Scroll::Move(float by)
{
    float wanted = offset + _overscroll + by, room = MaxOffset();
    offset = std::clamp(wanted, 0.f, room);
    _overscroll = room > 0 ? wanted - offset : 0;
}

// Measures the speed of the finger, and starts a fling when it is released. The last frame only counts if
// the finger has moved in it.
void Scroll::TrackFinger(float seconds)
{
    _isHeld = Scene::IsPointerDown();
    if (_isHeld || _moved != 0)
        _speed = Lerp(_speed, std::exchange(_moved, 0.f) / seconds, 1 - std::exp(-20 * seconds));
    if (_isHeld || _overscroll != 0)
        return;
    float end = offset + (std::abs(_speed) < Slowest ? 0 : _speed / Friction), rest = SnappedOffset(end);
    GlideTo(rest, rest == end ? Friction : _snapSpeed);
}

void Scroll::Glide(float seconds)
{
    float way = *_target - offset;
    Move(way * (1 - std::exp(-_glideRate * seconds)));
    _speed = way * _glideRate;
    if (_overscroll == 0 && std::abs(_speed) > 10)
        return;
    if (std::abs(way) < 1)
        offset = *_target;
    _target.reset();
}

// A critically damped spring: returns without swinging.
void Scroll::SpringBack(float seconds)
{
    float before = _overscroll, sum = _speed + Spring * _overscroll, rest = std::exp(-Spring * seconds);
    _overscroll = (_overscroll + sum * seconds) * rest;
    _speed = (_speed - Spring * sum * seconds) * rest;
    if (before * _overscroll <= 0 || (std::abs(_overscroll) < 0.5f && std::abs(_speed) < 10))
        _overscroll = 0;
}

void Scroll::OnFrame(float seconds)
{
    if (seconds > 0 && _isHeld)
        TrackFinger(seconds);
    else if (_overscroll != 0)
        SpringBack(seconds);
    else if (_target)
        Glide(seconds);
    offset = std::clamp(offset, 0.f, MaxOffset());
    Place();
}

// Moves "content", which is anchored to the side where it begins. Overscroll meets growing resistance.
void Scroll::Place()
{
    float length = std::max(1.f, Along(node.Area().Size()));
    float shown = offset + _overscroll / (2 + 2 * std::abs(_overscroll) / length);
    (_sideways ? _content->position.x : _content->position.y) = _sideways ? -shown : shown;
}

} // namespace engine
