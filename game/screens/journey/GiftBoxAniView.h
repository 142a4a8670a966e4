#pragma once

#include "game/screens/journey/UIPositionJsonPlayer.h"

namespace game
{

// Animation of a gift box: it flies in, shakes, opens and releases the reward items.
class GiftBoxAniView : public Component
{
public:
    // `from` is a world position. The hidden `pieces` hop out one after the other, into a row above the box.
    Task Open(Vec2 from, std::vector<Ref<UIPositionJsonPlayer>> pieces);

private:
    float GetRewardEndPosition(size_t count, size_t index) const;

    const Ref<UIPositionJsonPlayer> _box = Child<UIPositionJsonPlayer>("obj_box");
    const float _spacing = Setting("spacing", 293.f); // distance between two items; less for more items
};

} // namespace game
