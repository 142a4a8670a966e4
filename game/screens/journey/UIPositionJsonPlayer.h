#pragma once

#include "framework/core/Names.h"

namespace game
{

// Moves its node along a way that a designer has drawn, between any two places. Each axis is stretched to
// fit. One that comes back to where it began bends the straight line between them.
class UIPositionJsonPlayer : public Component
{
public:
    std::string json = Setting("json", ""); // the file with the way

    // As in Node::position. They may change on the way.
    Vec2 start = Setting("start", node.position), end = Setting("end", node.position);

    Vec2 PositionAt(Vec2 world) const; // to start or end at a point of the world

    // Done when it has arrived. Played again, it starts anew.
    Task Play() { return _playing = Move(); }

private:
    Task Move();

    Task _playing;
};

} // namespace game
