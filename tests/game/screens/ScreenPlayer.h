#pragma once

#include "GamePlayer.h"
#include "game/flow/GameTypes.h"

namespace game
{

// Looks at the game's screens.
class ScreenPlayer : public GamePlayer
{
public:
    void Begin(ENumGameStyle style, ENumGameMode mode = ENumGameMode::Easy); // a game that nobody has touched

    Rect Place(const Node& node) const; // where it is to be seen
    Rect Place(const std::string& name) const { return Place(*Scene::Root().Child(name)); }
    std::string Touches(const std::string& name) const; // the node that would take a press in its middle
};

} // namespace game
