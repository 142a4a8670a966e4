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

    void Restart(); // the program ends, and starts again with what it has saved

private:
    void Start();

    TemporaryFolder _folder;
};

} // namespace game
