#pragma once

#include "framework/App.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

// Starts the framework for a test, without the game.
class AppPlayer : public Player
{
public:
    AppPlayer();
    ~AppPlayer();

    void Restart(); // ends the program and starts it again with its saved data

private:
    void Start();

    TemporaryFolder _folder;
};

} // namespace game
