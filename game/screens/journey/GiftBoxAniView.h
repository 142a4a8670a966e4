#pragma once

#include "game/screens/journey/UIPositionJsonPlayer.h"

namespace game
{

// The box of a gift: it comes flying, shakes, and lets out what is inside.
class GiftBoxAniView : public Component
{
public:
    // From a point in the world. The pieces, hidden so far, hop out one after the other into a row above it.
    Task Open(Vec2 from, std::vector<Ref<UIPositionJsonPlayer>> pieces);

private:
    float GetRewardEndPosition(size_t count, size_t index) const;

    const Ref<UIPositionJsonPlayer> _box = Child<UIPositionJsonPlayer>("obj_box");
    const float _spacing = Setting("spacing", 293.f); // of two pieces; more of them stand closer
};

} // namespace game
