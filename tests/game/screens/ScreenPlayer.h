#pragma once

#include "GamePlayer.h"
#include "game/player/GameTypes.h"

namespace game
{

// Runs the game for tests of its screens.
class ScreenPlayer : public GamePlayer
{
public:
    void Begin(ENumGameStyle style, ENumGameMode mode = ENumGameMode::Easy); // starts a new game

    Rect BoundsOf(const Node& node) const; // bounds on the canvas
    Rect BoundsOf(const std::string& name) const { return BoundsOf(*Scene::Root().Child(name)); }
    std::string Touches(const std::string& name) const; // node that takes a press at its center
};

} // namespace game
