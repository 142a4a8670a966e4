/*
 * Checks that game operations, result screens and buttons cope with there being no running game.
 * The fixture creates the player and waits for the main menu; a test then calls the GameLogic
 * singleton or opens screens through Open, which waits a second because OpenAsync finishes later.
 * What counts in the end is what the player sees: the menu, the main bar or the screen that a
 * button should open.
 */
#include "game/flow/GameLogic.h"

#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/MainBarLogic.h"
#include "game/screens/coins/GameBuyItemView.h"
#include "game/screens/journey/LoseMoneyView.h"
#include "game/screens/journey/WellDoneView.h"
#include "game/screens/journey/WinMoneyView.h"
#include "game/screens/menu/MainBarView.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/JourneySettingView.h"
#include "game/screens/play/ReliveView.h"

namespace game
{
namespace
{

// Callbacks and screens may come after the game has ended.
struct GameLogicTest : testing::Test
{
    GameLogicTest() { player.Wait(1); }

    template <class Screen> void Open()
    {
        App::UI->OpenAsync<Screen>();
        player.Wait(1);
    }

    GamePlayer player;
    GameLogic& logic = GameLogic::Instance();
};

TEST_F(GameLogicTest, OperationsWithoutAGameDoNothing)
{
    logic.AddScore(5);
    logic.ShowRemoveTileScoreUI(5, 1, {});
    logic.ProcessStageClear();
    logic.DebugProcessStageComplete();
    logic.ProcessCareerOver();
    logic.OnReliveViewResult(true);
    logic.NextStage();
    logic.RetryStage(true);
    logic.UseHammer(1);
    JourneyLogic::Instance().RetryLevel();
    EXPECT_FALSE(logic.TryEnterPropClickGuide(PropConfig::PropType::Hint));
    // Gives anything that the calls may have scheduled time to run before the menu is checked.
    player.Wait(5);
    EXPECT_TRUE(player.Sees("btn_new_game"));
}

TEST_F(GameLogicTest, ANewGameKeepsTheDataOfTheApp)
{
    // Starting a game sets up its own data, and this entry of the app must survive that.
    App::SetData("visits", 3);
    logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
    player.Wait(1);
    EXPECT_TRUE(player.Sees("GameSceneView"));
    EXPECT_EQ(App::GetData<int>("visits"), 3);
}

TEST_F(GameLogicTest, ResultScreensWithoutAGameClose)
{
    Open<WellDoneView>();
    Open<WinMoneyView>();
    Open<LoseMoneyView>();
    App::UI->OpenAsync<GameBuyItemView>({.prop = PropConfig::PropType::Coin});
    player.Wait(1);
    Open<ReliveView>();
    player.Tap("ReliveView/card/btn_close");
    player.Wait(1);
    // ReliveView is closed by its button, the screens before it have to close by themselves. Any
    // that stayed open would be on top here.
    EXPECT_EQ(App::UI->GetTopUI()->node.name, "MainBarView");
}

TEST_F(GameLogicTest, ButtonsOfScreensWorkWithoutAGame)
{
    // The menu has a btn_new_game as well, so it is closed first to make sure that the tap reaches
    // the screen under test.
    App::UI->CloseAll();
    Open<CareerArchievementView>();
    player.Tap("btn_new_game");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("ModeSelectView"));
    App::UI->CloseAll();

    Open<JourneySettingView>();
    player.Tap("card/btn_setting");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("SettingsView"));
    App::UI->CloseAll();

    MainBarLogic::Instance().ChangeMainMode(EMainBarMode::Journey);
    Open<MainBarView>(); // on the tab that was open last
    EXPECT_TRUE(player.Sees("JourneyView"));
}

} // namespace
} // namespace game
