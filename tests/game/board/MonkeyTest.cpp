/*
 * Presses, drags and taps at random places to find states that planned tests don't reach. The
 * parameter seeds the random numbers, so a failing run can be repeated, and its parity selects the
 * starting point. One test throws two fingers at the board and then compares screen and data; the
 * other presses buttons and then demands a way back to the menu.
 */
#include "BoardPlayer.h"

#include "engine/host/Device.h"
#include "engine/values/Random.h"
#include "game/board/Tile.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"

namespace game
{
namespace
{

class Monkey : public testing::TestWithParam<int>
{
protected:
    Monkey()
    {
        player.WaitForBoard();
        player.UnlockProps();
        // Seeding comes last, so numbers drawn while the game starts don't shift the sequence.
        Random::Seed(unsigned(GetParam()));
    }

    BoardPlayer player;
};

// Monkey test: two fingers press, drag and release at random. Logged errors fail the test.
TEST_P(Monkey, RandomTouchesKeepTheBoardValid)
{
    if (GetParam() % 2)
    {
        GameLogic::Instance().EndGame(EEndPath::OnlyExit);
        // The upper bound is excluded, as in the finger index below, so this is a stage from 1 to
        // 120.
        JourneyLogic::SaveCurrentStage(Random::Int(1, 121));
        GameLogic::Instance().CreateJourneyGame();
        player.WaitForBoard();
    }
    Vec2 canvas = ThisDevice().CanvasSize();
    auto anywhere = [&] {
        return Vec2{Random::Float(-0.5f, 0.5f) * canvas.x, Random::Float(-0.45f, 0.4f) * canvas.y};
    };
    bool isDown[2] = {};
    for (int i = 0; i < 4000; ++i)
    {
        int hand = Random::Int(0, 2);
        // A finger that is down drags in two of three steps and lifts in the third. The exchange
        // flips the state and returns the old one, so a finger that is up presses.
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
    // In multi-select the board waits for a choice, and after the end there may be no board to
    // compare.
    if (GameLogic::Instance().IsGameActive && !GameManager::Instance->IsMultipleSelectMode())
        player.ExpectConsistentBoard();
}

// The position of a random button that can be pressed, sometimes of a tile.
Vec2 AnyButton()
{
    std::vector<Vec2> buttons, tiles;
    for (const Ref<Node>& node : Scene::VisibleNodes())
    {
        Vec2 place = node->ToWorld(node->Area().Center());
        if (node->Get<Tile>())
            tiles.push_back(place);
        // The walk from the hit node up to its parents accepts a button whose child was hit, and
        // rejects one that lies under another node.
        if (node->clicked.WasEverUsed() && node->clickable)
            for (Ref<Node> hit = Scene::HitTest(place); hit; hit = hit->Parent())
                if (hit == node)
                    buttons.push_back(place);
    }
    // Tiles are taken in one of four calls, or if there is no button. That list may be empty, too,
    // which gives the origin.
    const std::vector<Vec2>& places = buttons.empty() || Random::Int(0, 4) == 0 ? tiles : buttons;
    return places.empty() ? Vec2{} : places[size_t(Random::Int(0, int(places.size())))];
}

// Whatever screens random presses have opened, buttons alone must lead back to the pause screen or the menu.
TEST_P(Monkey, MenuCanBeReachedAfterRandomTaps)
{
    if (GetParam() % 2)
        GameLogic::Instance().ProcessCareerOver();
    // Remembers where each finger went down, so that it lifts at the same place and counts as a
    // tap, even if the screen has changed since.
    std::optional<Vec2> held[2];
    for (int i = 0; i < 300; ++i)
    {
        int hand = Random::Int(0, 2);
        if (std::optional<Vec2> place = std::exchange(held[hand], {}))
            Scene::Release(*place, hand);
        else
            Scene::Press(*(held[hand] = AnyButton()), hand);
        Scene::Frame(Random::Float(0.01f, 0.2f));
    }
    for (int hand : {0, 1})
        if (held[hand])
            Scene::Release(*held[hand], hand);
    player.Wait(1); // until closing screens are gone

    for (int taps = 0; taps < 500 && !player.Sees("MainBarView") && !player.Sees("btn_out"); ++taps)
    {
        Vec2 place = AnyButton();
        Scene::Press(place);
        Scene::Release(place);
        player.Wait(0.5f);
    }
    if (player.Sees("btn_out"))
        player.Tap("btn_out");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("MainBarView"));
    player.Errors(); // opening or closing a screen twice is logged
}

INSTANTIATE_TEST_SUITE_P(All, Monkey, testing::Range(0, 12));

} // namespace
} // namespace game
