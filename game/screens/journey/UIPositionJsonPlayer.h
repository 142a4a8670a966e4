#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Moves its node from `start` to `end` along motion curves from a JSON file. The curve of each axis is
// scaled to fit. A curve that ends at its first value can't be scaled, so it is added to a linear motion.
class UIPositionJsonPlayer : public Component
{
public:
    std::string json = Setting("json", ""); // path of the JSON file with the curves

    // In the coordinates of Node::position. They may be changed during the motion.
    Vec2 start = Setting("start", node.position), end = Setting("end", node.position);

    Vec2 PositionAt(Vec2 world) const; // converts a world position for `start` or `end`

    // Completes when the node has arrived. Calling it again restarts the motion.
    Task Play() { return _playing = Move(); }

private:
    Task Move();

    Task _playing;
};

} // namespace game
