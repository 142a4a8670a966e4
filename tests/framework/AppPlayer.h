#pragma once

#include "framework/App.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

// Starts the application for a test, up to where a game would begin.
class AppPlayer : public Player
{
public:
    AppPlayer();
    ~AppPlayer();

    void Restart(); // the program ends, and starts again with what it has saved

private:
    void Start();

    TemporaryFolder _folder;
};

} // namespace game
