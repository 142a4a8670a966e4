#pragma once

#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

using namespace engine;

// The paths of all templates that the game has.
std::vector<std::string> AllTemplates();

// Starts the game for a test, on a phone of its own.
class GamePlayer : public Player
{
public:
    enum class Knows { HowToPlay, Nothing }; // a player who knows nothing gets the tutorial

    explicit GamePlayer(Knows what = Knows::HowToPlay);
    ~GamePlayer();

    void Restart();     // the program ends, and starts again with what it has saved
    void UnlockProps(); // all of them, as after so many stages

    static inline bool hasPhone = true;    // that answers the SDK, from the next start on
    static inline bool hasTestAds = false; // which that phone shows

private:
    void Start();

    TemporaryFolder _folder;
};

} // namespace game
