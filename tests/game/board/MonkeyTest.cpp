#include "BoardPlayer.h"

#include "engine/core/Random.h"
#include "engine/host/Device.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/services/StatisticsManager.h"

namespace game
{
namespace
{

class Monkey : public testing::TestWithParam<int>
{
};

// Two hands that touch whatever there is, at any time. The player of the test fails it for every error.
TEST_P(Monkey, CannotConfuseTheBoard)
{
    BoardPlayer player;
    player.WaitForBoard();
    for (int i = 0; i < 10; ++i)
        StatisticsManager::UpdateBPlay();
    Random::Seed(unsigned(GetParam()));
    if (GetParam() % 2)
    {
        GameLogic::Instance().EndGame(EEndPath::OnlyExit);
        JourneyLogic::SaveCurrentStage(Random::Int(1, 61));
        GameLogic::Instance().CreateJourneyGame();
        player.WaitForBoard();
    }
    Vec2 canvas = ThisDevice().Canvas();
    auto anywhere = [&] {
        return Vec2{Random::Float(-0.5f, 0.5f) * canvas.x, Random::Float(-0.45f, 0.4f) * canvas.y};
    };
    bool isDown[2] = {};
    for (int i = 0; i < 4000; ++i)
    {
        int hand = Random::Int(0, 2);
        if (isDown[hand] && Random::Int(0, 3))
            Scene::Drag(anywhere(), hand);
        else if (std::exchange(isDown[hand], !isDown[hand]))
            Scene::Release(anywhere(), hand);
        else
            Scene::Press(anywhere(), hand);
        Scene::Frame(Random::Float(0.01f, 0.1f));
    }
    for (int hand : {0, 1})
        if (isDown[hand])
            Scene::Release({0, 2000}, hand);
    player.Wait(6);
    if (GameLogic::Instance().IsGameActive && !GameManager::Instance->IsMultipleSelectMode())
        player.ExpectOneBoard();
}

INSTANTIATE_TEST_SUITE_P(All, Monkey, testing::Range(0, 12));

} // namespace
} // namespace game
