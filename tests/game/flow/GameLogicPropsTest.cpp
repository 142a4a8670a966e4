/*
 * Drives the four props of a game (hint, undo, hammer and shuffle) through its screens and checks
 * what a press costs and which mode it leaves behind. A test creates a player object, which sets
 * up the game, lays out a small board with ShowBoard where the position matters, and then taps or
 * calls GameLogic and GameManager directly. Counts and coins live in the PlayerData singleton, so
 * they are set or read before the action and compared after it. The waits between the steps belong
 * to the tests: they bring popups, badges and animations to the moment being checked.
 */
#include "BoardPlayer.h"
#include "FakeAdsSdk.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/board/GameManager.h"
#include "game/board/TileHighlightController.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/rules/BoardText.h"
#include "game/screens/journey/JourneyItemUnlockView.h"
#include "screens/ScreenPlayer.h"

namespace game
{
namespace
{

// Raises the number of cleared stages without playing them. A prop for stage n is still locked
// after n - 2 calls of UpdateBPlay and open after n - 1.
void Clear(int stages)
{
    for (int i = 0; i < stages; ++i)
        StatisticsManager::UpdateBPlay();
}

// A press on a locked prop only shows the stage that unlocks it: nothing is spent.
TEST(GameLogicPropsTest, LockedPropShowsItsUnlockStage)
{
    struct Case
    {
        const char* prop;
        ENumGameStyle style;
        int stage;
    };
    for (const Case& test : {Case{"hint", ENumGameStyle::Classic, 2},
                             {"undo", ENumGameStyle::Journey, 4},
                             {"hammer", ENumGameStyle::Classic, 6},
                             {"shuffle", ENumGameStyle::Classic, 7}})
    {
        SCOPED_TRACE(test.prop);
        ScreenPlayer player;
        player.Begin(test.style);
        const std::string tip = "txt_item_unlock_level", slot = std::string("obj_") + test.prop;
        // One snapshot of the counts and the coins, so that a single comparison shows that the
        // press neither used a prop nor bought one.
        auto owned = [] {
            PlayerData& all = PlayerData::Instance();
            return std::vector{all.HintProp.Count(), all.UndoProp.Count(), all.HammerProp.Count(),
                               all.ShuffleProp.Count(), all.CoinData.Coin()};
        };
        // One stage short of the unlock: for the hammer, 6 - 2 = 4 stages are cleared. The
        // Clear(1) further down makes it 5 and opens the prop.
        Clear(test.stage - 2);
        std::vector<int> before = owned();
        player.Tap(slot);
        player.Wait(0.5f);
        // The text counts from the running game. That is in stage 1 and one cleared stage is
        // missing in each case, so even the hammer, with 6 in the table, names stage 2.
        EXPECT_EQ(player.Read(tip), "Unlocks at stage 2"); // stages of earlier games count, too
        EXPECT_EQ(owned(), before);
        EXPECT_FALSE(GameManager::Instance->IsInMask());
        // The tip has to vanish by itself here, or the last check could not tell an old tip from a
        // new one.
        player.Wait(3);
        EXPECT_FALSE(player.Sees(tip));

        Clear(1);
        player.Tap(slot);
        player.Wait(0.5f);
        EXPECT_FALSE(player.Sees(tip));
    }
}

// Without ads, the shop would offer nothing but the price on the button.
TEST(GameLogicPropsTest, MissingPropIsOfferedForAnAdOrBoughtAtOnce)
{
    for (const bool hasAds : {false, true})
    {
        ScreenPlayer player;
        player.Begin(ENumGameStyle::Classic);
        player.UnlockProps();
        GameProp& hammer = PlayerData::Instance().HammerProp;
        // Uses up the whole stock, so that the button must offer a new hammer.
        hammer.Use(hammer.Count(), "");
        if (hasAds)
            FakeAdsSdk::Install();
        player.Wait(0.5f);
        EXPECT_EQ(player.Sees("obj_hammer/obj_badge/FreeAd"), hasAds);
        EXPECT_EQ(player.Sees("obj_hammer/obj_badge/Buy"), !hasAds);
        player.Tap("obj_hammer");
        player.Wait(0.5f);
        EXPECT_EQ(player.Sees("GameBuyItemView"), hasAds);
        // With ads the tap just opens the shop and the 400 coins stay. Without them 200 coins are
        // paid at once, and the hammer is ready to strike.
        EXPECT_EQ(PlayerData::Instance().CoinData.Coin(), hasAds ? 400 : 200);
        EXPECT_EQ(GameManager::Instance->IsHammerSelectMode(), !hasAds);
    }
}

TEST(GameLogicPropsTest, ImpossibleShuffleCostsNothing)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    player.UnlockProps();
    GameProp& shuffle = PlayerData::Instance().ShuffleProp;
    CoinData& coins = PlayerData::Instance().CoinData;
    for (const char* text : {"a a a", "a . / . a"}) // a tile without a twin; no two tiles in sight
        for (int owned : {1, 0})
        {
            // Emptying the stock before adding sets the count to exactly 1 or 0, whatever the
            // round before left. With 0 owned and 1000 coins a purchase would be possible, so the
            // coin check matters there.
            shuffle.Use(shuffle.Count(), "");
            shuffle.ReliveAdd("", owned);
            coins.SetCoin(1000);
            ShowBoard(MakeBoard(text));
            player.Wait(0.5f);
            // The shuffle is called from within its lesson, which has to end although nothing is
            // shuffled.
            GameManager::Instance->EnterPropClickGuideStage(PropConfig::PropType::Shuffle);
            GameLogic::Instance().UseShuffle();
            player.Wait(1);
            EXPECT_FALSE(GameManager::Instance->IsPropClickGuideStage()) << "its mask blocks the board";
            EXPECT_EQ(shuffle.Count(), owned) << text;
            EXPECT_EQ(coins.Coin(), 1000) << text;
            EXPECT_TRUE(GameLogic::Instance().IsGameActive) << text;
        }
}

// Until the shop has opened, the player can still remove the last pair. The shop then appears over the next
// stage, while its tiles are dealt.
TEST(GameLogicPropsTest, PropBoughtForAnEndedStageIsKept)
{
    const std::pair<PropConfig::PropType, void (GameLogic::*)()> props[]{
        {PropConfig::PropType::Hint, &GameLogic::UseHint}, {PropConfig::PropType::Undo, &GameLogic::UseUndo}};
    for (const auto& [type, use] : props)
    {
        BoardPlayer player;
        player.WaitForBoard();
        // Three cleared stages put the player at stage 4, where both the hint (2) and the undo (4)
        // are open.
        Clear(3);
        FakeAdsSdk::Install(); // offers the prop in the shop
        GameProp& prop = *PlayerData::Instance().GetProp(type);
        prop.Use(prop.Count(), "");
        ShowBoard(MakeBoard("a a / b b"));
        // This first move leaves one pair for the second move and gives the undo something to take
        // back.
        player.Play(player.AnyMove());
        player.FinishMove();

        (GameLogic::Instance().*use)();
        // Played right after the prop was requested, while the shop is still on its way. It clears
        // the board, so the stage ends.
        player.Play(player.AnyMove());
        // Polls for at most 50 * 0.1 = 5 seconds, and stops as soon as the shop shows its button.
        for (int i = 0; i < 50 && !player.Sees("btn_UseHammerCoin"); ++i)
            player.Wait(0.1f);
        player.Wait(0.2f); // the stage ends
        ASSERT_FALSE(GameLogic::Instance().IsGameActive);
        Scene::Root().Child("btn_UseHammerCoin")->clicked({}); // still covered by its animation
        player.Wait(0.5f);
        // The purchase must go into the stock and stay there, not be used up on a board that is
        // gone.
        EXPECT_EQ(prop.Count(), 1);
    }
}

// The last move has just lost the game: an undo would be spent and not save it.
TEST(GameLogicPropsTest, NoUndoIsSpentWhileAGameEnds)
{
    BoardPlayer player;
    player.WaitForBoard();
    player.UnlockProps();
    // Once the pair of a is removed, b and c are left without twins, so the first move already
    // loses.
    ShowBoard(MakeBoard("a a / b c"));
    const int before = PlayerData::Instance().UndoProp.Count();
    player.Play(player.AnyMove());
    // No wait comes before this call, so the undo falls into the time in which the loss is being
    // handled.
    GameLogic::Instance().UseUndo();
    EXPECT_EQ(PlayerData::Instance().UndoProp.Count(), before);
    EXPECT_EQ(TextOf(player.TheBoard()), ". . / b c");
}

// The four taps start 0.15 seconds apart, so the last one begins 0.45 seconds after the first. The
// first starts the hint, and the others are too early to end it or to spend a second one. After a
// further half second, a press on the button does end it.
TEST(GameLogicPropsTest, DoubleTapDoesNotCancelTheHint)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    player.UnlockProps();
    ShowBoard(MakeBoard("a a ."));
    const int hints = PlayerData::Instance().HintProp.Count();
    const Vec2 button = player.BoundsOf("obj_hint").Center();
    // The cell of the dot in the board text, so this tap hits no tile.
    const Vec2 emptyCell = BoardPlayer::WorldOf({2, 0});
    for (Vec2 place : {button, button, emptyCell, button})
    {
        Scene::Press(place);
        player.Wait(0.1f);
        Scene::Release(place);
        player.Wait(0.05f);
    }
    EXPECT_EQ(PlayerData::Instance().HintProp.Count(), hints - 1);
    EXPECT_TRUE(GameManager::Instance->IsHintStage());
    player.Wait(0.5f);
    Scene::Press(button);
    player.Wait(0.1f);
    Scene::Release(button);
    EXPECT_FALSE(GameManager::Instance->IsHintStage());
}

TEST(GameLogicPropsTest, HammerModeEndsMultiSelect)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    GameManager& game = *GameManager::Instance;
    game.EnterMultiSelectMode(game.board.FindMoves(1));
    // Showing a hint must leave the multi-select on, so that it is still active when the hammer
    // mode begins.
    game.ShowHint(false);
    EXPECT_TRUE(game.IsMultipleSelectMode());
    game.EnterHammerMode();
    player.Wait(0.6f);
    EXPECT_FALSE(player.Sees("btn_mask"));
}

// The # is the obstacle. The tap ends the select mode, and the unchanged board text shows that
// nothing was struck.
TEST(GameLogicPropsTest, HammerIsCanceledByATapOnAnObstacle)
{
    BoardPlayer player;
    player.WaitForBoard();
    ShowBoard(MakeBoard("# a a"));
    GameManager::Instance->EnterHammerMode();
    player.TapCell({0, 0});
    EXPECT_FALSE(GameManager::Instance->IsHammerSelectMode());
    EXPECT_EQ(TextOf(player.TheBoard()), "# a a");
}

// Neither a press beside the prop nor turning the device ends its lesson.
TEST(GameLogicPropsTest, HandPointsAtANewPropUntilItIsUsed)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Classic);
    player.UnlockProps();
    PlayerData::Instance().HammerProp.SetGuideFreeUse();
    GameLogic::Instance().TryEnterPropClickGuide(PropConfig::PropType::Hammer);
    player.Wait(1);
    Scene::Press({0, 400});
    player.Wait(0.1f);
    Scene::Release({0, 400});
    // The device is portrait first and then landscape. The button may move with the layout, so the
    // hand is compared with the button's current bounds and not with a fixed point.
    for (Vec2 pixels : {Vec2{1536, 2048}, {2048, 1536}})
    {
        ThisDevice().pixels = pixels;
        player.Wait(2); // until the hand has tapped again
        ASSERT_TRUE(player.Sees("obj_hand"));
        EXPECT_TRUE(player.BoundsOf("obj_hammer").Contains(Scene::Root().Child("obj_hand")->WorldPosition()));
    }
}

// A hammer can strike on a fresh board, so its button invites to try it. An undo has no move to
// take back yet and gets the other label.
TEST(GameLogicPropsTest, TryButtonAppearsOnlyForUsableProps)
{
    ScreenPlayer player;
    player.Begin(ENumGameStyle::Journey);
    player.UnlockProps();
    for (auto [prop, label] :
         {std::pair{PropConfig::PropType::Hammer, "Try it"}, {PropConfig::PropType::Undo, "Got it"}})
    {
        PlayerData::Instance().GetProp(prop)->SetGuideFreeUse();
        App::UI->OpenAsync<JourneyItemUnlockView>({.prop = prop});
        player.Wait(0.5f);
        EXPECT_EQ(player.Read("JourneyItemUnlockView/card/btn_Continue/label"), label);
        App::UI->Close<JourneyItemUnlockView>();
        player.Wait(0.5f);
    }
}

// The hint appears once, after ten seconds without a move.
TEST(GameLogicPropsTest, IdleBeginnersGetAFreeHint)
{
    // The limit lies between 4 and 5 cleared stages: with 4 the player still counts as a beginner,
    // with 5 no longer.
    for (int cleared : {0, 4, 5})
    {
        SCOPED_TRACE(cleared);
        ScreenPlayer player;
        player.Begin(ENumGameStyle::Classic);
        Clear(cleared);
        auto isShown = [] { return GameManager::Instance->Highlight().IsHinting(); };
        int hints = PlayerData::Instance().HintProp.Count();
        // The checks at 9 and 10.5 seconds enclose the ten seconds of idling.
        player.Wait(9);
        EXPECT_FALSE(isShown());
        player.Wait(1.5f);
        EXPECT_EQ(isShown(), cleared < 5);
        EXPECT_EQ(PlayerData::Instance().HintProp.Count(), hints);

        GameManager::Instance->StopHint();
        // Longer than the first idle time, so a hint that could come twice would show up here.
        player.Wait(11);
        EXPECT_FALSE(isShown());
    }
}

} // namespace
} // namespace game
