#pragma once

#include "GamePlayer.h"

namespace game
{

// Runs the game with an empty node on top, for the widgets of the UI kit.
class KitPlayer : public GamePlayer
{
public:
    KitPlayer()
    {
        Wait(0.5f);
        top->anchor = {{0, 0}, {1, 1}};
        top->layer = "NotifyLayer";
    }

    const Ref<Node> top = Scene::Root().Add("test");
};

} // namespace game
