/*
 * Loses Classic games and checks the result screens that follow: their texts, the reward, the way
 * to the next game and the look at the board while the screen is held. LosingPlayer plays up to
 * the loss in its constructor, so most tests start with the result already open and its node in
 * result. The tests depend on the lengths of their waits, as they look at screens in the middle of
 * fades and counts.
 */
#include "ScreenPlayer.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/GameLogic.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"

namespace game
{
namespace
{

// A player who has just lost a Classic game with this score; the best score before was 100.
class LosingPlayer : public ScreenPlayer
{
public:
    explicit LosingPlayer(int score)
    {
        Wait(0.5f);
        // Must come before the loss: with 100 on record, 90 is an ordinary result and 120 a new
        // best.
        PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->CheckIsTopScore(100);
        Begin(ENumGameStyle::Classic);
        PlayerData::Instance().CoinData.SetCoin(0); // too few to continue the game
        GameLogic::Instance().AddScore(score);
        GameLogic::Instance().ProcessCareerOver();
        // The result screen opens with a delay, and result must hold it, not the screen below.
        Wait(4);
        result = App::UI->GetTopUI()->node;
    }

    // The finger stays down afterwards, so the caller has to release it.
    void Hold(float seconds)
    {
        Scene::Press({0, 600});
        Wait(seconds);
    }
    int BoardOrder() const { return Scene::Root().Child("obj_tiles_container")->order; }

    Ref<Node> result; // the result screen
};

TEST(CareerViewTest, ShowsTheResult)
{
    struct Case
    {
        int score;
        const char *title, *screen;
    };
    for (Case test :
         {Case{90, "Well played", "CareerResultView"}, {120, "Best ever", "CareerArchievementView"}})
    {
        LosingPlayer player(test.score);
        EXPECT_EQ(player.result->name, test.screen);
        EXPECT_EQ(player.Read("txt_score_title"), test.title);
        EXPECT_EQ(player.Read("txt_mode_stage"), "Easy · Stage 1");
        EXPECT_EQ(player.result->Child("txt_score")->text, ToText(test.score));
    }
}

TEST(CareerViewTest, CoinBarCountsTheReward)
{
    for (bool isLeftEarly : {false, true})
    {
        LosingPlayer player(90);
        // The reward is already paid here, while the bar still shows 0 and counts up to it.
        int coins = PlayerData::Instance().CoinData.Coin();
        EXPECT_GT(coins, 0);
        Ref<Node> bar = player.result->Child("txt_coin");
        EXPECT_EQ(bar->text, "0");
        // Leaving for the next game must not cut the counting short.
        if (isLeftEarly)
            player.Tap("btn_new_game");
        player.Wait(5);
        EXPECT_EQ(bar->text, ToText(coins));
    }
}

TEST(CareerViewTest, ShowsTheRewardThatWasPaid)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    CoinData& coins = PlayerData::Instance().CoinData;
    coins.SetCoin(0);
    GameLogic::Instance().ProcessCareerOver();
    // Changing the reward after the payment tells the paid amount from the configured one. The
    // balance started at 0, so it equals what was paid.
    RemoteConfigManager::Instance().endlessReward.easy = 500; // a new remote config arrives
    player.Wait(4);
    EXPECT_EQ(player.Read("txt_reward"), ToText(coins.Coin()));
}

TEST(CareerViewTest, KillKeepsTheRewardAndTheLoss)
{
    LosingPlayer player(90);
    int coins = PlayerData::Instance().CoinData.Coin();
    player.Restart();
    player.Wait(1);
    EXPECT_EQ(PlayerData::Instance().CoinData.Coin(), coins);
    EXPECT_FALSE(GameLogic::Instance().HasSavedGame(ENumGameStyle::Classic));
}

TEST(CareerViewTest, ResultFadesBeforeTheNextGameIsVisible)
{
    LosingPlayer player(90);
    player.Tap("btn_new_game");
    player.Wait(0.5f);
    player.Tap("btn_green_bg");
    // The lost game had 90 points, so a score of 0 tells the new game from it.
    auto isNewGameSeen = [&] {
        return player.Sees("GameSceneView") && GameLogic::Instance().InGameData->Score == 0;
    };
    float darkness = 1; // when the result was last visible
    // Sixty short waits look at 1.2 seconds of the change, so that a moment with both screens
    // visible doesn't slip through.
    for (int frame = 0; frame < 60; ++frame)
    {
        player.Wait(0.02f);
        if (player.Sees("CareerResultView"))
            darkness = player.result->Child("img_mask")->alpha;
        EXPECT_FALSE(isNewGameSeen() && player.Sees("CareerResultView"));
    }
    EXPECT_LT(darkness, 0.2f);
    EXPECT_TRUE(isNewGameSeen());
}

// The next game starts a moment after its mode was chosen. The result is visible meanwhile.
TEST(CareerViewTest, NewGameCantBeChosenTwice)
{
    LosingPlayer player(90);
    player.Tap("btn_new_game");
    player.Wait(0.5f);
    player.Tap("btn_green_bg");
    player.Wait(0.25f);
    player.Tap("btn_new_game");
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("ModeSelectView"));
}

TEST(CareerViewTest, HoldingTheScreenShowsTheBoard)
{
    LosingPlayer player(90);
    player.Wait(2);
    Rect tip = player.BoundsOf("txt_tip");
    for (const char* prop : {"obj_hint", "obj_shuffle", "obj_hammer"})
        for (const Ref<Node>& badge : Scene::Root().Child(prop)->Child("obj_badge")->Children())
            if (badge->Shown())
                EXPECT_GT(tip.min.y, player.BoundsOf(*badge).max.y) << "it is written over " << prop;
    player.Hold(0.05f); // too short to count as holding
    Scene::Release({0, 600});
    player.Wait(0.5f);
    EXPECT_EQ(player.result->alpha, 1);

    // The second round shows that letting go has restored all that holding needs.
    for (int i = 0; i < 2; ++i)
    {
        player.Hold(0.5f);
        EXPECT_EQ(player.result->alpha, 0);
        EXPECT_EQ(player.BoardOrder(), 1);
        Scene::Release({0, 600});
        player.Wait(0.5f);
        EXPECT_EQ(player.result->alpha, 1);
        EXPECT_EQ(player.BoardOrder(), 0);
    }
}

TEST(CareerViewTest, SecondFingerCantPressButtonsThatAreHeldAway)
{
    LosingPlayer player(90);
    player.Wait(2);
    const Vec2 button = player.BoundsOf("btn_new_game").Center();
    player.Hold(0.5f);
    // The 1 is a second finger; the one from Hold is still down at another place.
    Scene::Press(button, 1);
    Scene::Release(button, 1);
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("ModeSelectView"));
    EXPECT_EQ(player.result->alpha, 0) << "the first finger is still down";
}

} // namespace
} // namespace game
