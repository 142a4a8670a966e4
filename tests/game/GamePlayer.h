#pragma once

#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

using namespace engine;

// Starts the game for a test, on a phone that has never seen it.
class GamePlayer : public Player
{
public:
    GamePlayer();
    ~GamePlayer();

private:
    TemporaryFolder _folder;
};

} // namespace game
