#pragma once

#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

using namespace engine;

// The paths of all templates in the game's assets.
std::vector<std::string> AllTemplates();

// Runs the game in a test, with its own data folder.
class GamePlayer : public Player
{
public:
    enum class Knows { HowToPlay, Nothing }; // a player who knows nothing gets the tutorial

    explicit GamePlayer(Knows what = Knows::HowToPlay);
    ~GamePlayer();

    void Restart();     // ends the program and starts it again with its saved data
    void UnlockProps(); // as if enough stages had been cleared

    static inline bool hasPhone = true;    // whether phone::RegisterServices is called at the next start
    static inline bool hasTestAds = false; // whether it shows test ads

private:
    void Start();

    TemporaryFolder _folder;
};

} // namespace game
