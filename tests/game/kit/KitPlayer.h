#pragma once

#include "GamePlayer.h"

namespace game
{

// Puts widgets of the kit on a node of their own, above the game.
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
