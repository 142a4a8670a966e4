/*
 * Plays the menu as a player would: it taps nodes by name, waits, and reads texts, sizes and open
 * screens. The fixture starts the player, and its helpers form the usual path: Tap opens a popup,
 * WaitForGame confirms that a game runs, and LeaveGame returns to the menu with the game still
 * saved. State that taps can't reach quickly, such as stages, scores and remote settings, is
 * written straight into the shared singletons, and this has to happen before the page that shows
 * it is opened, or be followed by the event that updates it.
 */
#include "ContentServer.h"
#include "FakeAdsSdk.h"
#include "ScreenPlayer.h"
#include "engine/host/Device.h"
#include "engine/values/Random.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/JourneyModel.h"
#include "game/flow/LaunchState.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/screens/common/NoticePopView.h"
#include "game/screens/menu/MainBarView.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/play/GameSceneView.h"
#include "game/services/VibrationManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"

namespace game
{
namespace
{

class MenuTest : public testing::Test
{
protected:
    // The first tap of a test needs a menu that has had time to open.
    MenuTest() { player.Wait(0.5f); }

    // Leaves half a second for a popup to open or close. Tests call player.Tap instead when they
    // must act or look sooner, or when WaitForGame does the waiting.
    void Tap(const std::string& name)
    {
        player.Tap(name);
        player.Wait(0.5f);
    }

    void WaitForGame(ENumGameMode mode)
    {
        // Polls for up to 100 * 0.1 = 10 seconds, so a start may take longer on one path than on
        // another. The loop doesn't wait at all if a game is already active, so the previous game
        // must have ended before this is called.
        for (int i = 0; i < 100 && !GameLogic::Instance().IsGameActive; ++i)
            player.Wait(0.1f);
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(GameLogic::Instance().IsGameActive);
        EXPECT_EQ(GameLogic::Instance().InGameData->Mode, mode);
        EXPECT_FALSE(App::UI->GetUI<MainBarView>());
        EXPECT_EQ(App::UI->GetTopUI(), App::UI->GetUI<GameSceneView>());
    }

    // Ends the game by the exit path and goes back through the launch state. The game can be
    // continued afterwards, which the tests of btn_continue rely on.
    void LeaveGame()
    {
        GameLogic::Instance().EndGame(EEndPath::Exit);
        App::ChangeProcedure<LaunchState>();
        player.Wait(0.5f);
    }

    // Raises the best stage of Normal to the one that the configuration asks for, which opens Hard
    // without playing. The menu must open its mode selection after this call to show it.
    void OpenHard()
    {
        PlayerData::Instance()
            .GetModeTopData(ENumGameMode::Normal)
            ->CheckOnceCareerTopStage(ConfigManager::Instance().hardModeConfig.unlockStage);
    }

    ScreenPlayer player;
};

// The second tap hits the mask of the popup that the first one has opened.
TEST_F(MenuTest, DoubleTapOpensAPopupAndDoesntCloseIt)
{
    for (const char* button : {"btn_new_game", "btn_statistics"})
    {
        // Taken once, before the first tap, because the second tap must land on the same spot
        // whatever covers the button by then.
        Vec2 at = Scene::Root().Child(button)->WorldPosition();
        for (int tap = 0; tap < 2; ++tap)
        {
            Scene::Press(at);
            player.Wait(0.08f);
            Scene::Release(at);
            player.Wait(0.15f);
        }
        player.Wait(0.5f);
        EXPECT_NE(App::UI->GetTopUI(), App::UI->GetUI<MainBarView>()) << button;
        Tap("card/btn_close");
    }
}

TEST_F(MenuTest, StartsAndContinuesAGameInEachMode)
{
    OpenHard();
    // Each round starts a new game, leaves it and continues it. Mode and note must match both
    // times, and StartPath tells the two ways apart.
    for (auto [button, mode, text] : {std::tuple{"btn_green_bg", ENumGameMode::Easy, "Easy · Stage 1"},
                                      {"btn_Purple_bg", ENumGameMode::Normal, "Normal · Stage 1"},
                                      {"btn_red_bg", ENumGameMode::Hard, "Hard · Stage 1"}})
    {
        SCOPED_TRACE(button);
        Tap("btn_new_game");
        player.Tap(button);
        WaitForGame(mode);
        EXPECT_EQ(GameLogic::Instance().InGameData->StartPath, EStartPath::Play);

        LeaveGame();
        EXPECT_EQ(player.Read("btn_continue/note"), text);
        player.Tap("btn_continue");
        WaitForGame(mode);
        EXPECT_EQ(GameLogic::Instance().InGameData->StartPath, EStartPath::Continue);
        LeaveGame();
    }
}

TEST_F(MenuTest, ModeSelectionNamesTheGameThatItEnds)
{
    OpenHard();
    Tap("btn_new_game");
    EXPECT_FALSE(player.Sees("text_ends_game"));
    // The height without the note, for comparison with the card that has to make room for it.
    float plain = player.BoundsOf("card").Size().y;
    player.Tap("btn_Purple_bg");
    WaitForGame(ENumGameMode::Normal);
    LeaveGame();
    Tap("btn_new_game");
    EXPECT_EQ(player.Read("text_ends_game"), "This ends your game: Normal · Stage 1");
    EXPECT_GT(player.BoundsOf("card").Size().y, plain) << "room only for what is said";
}

TEST_F(MenuTest, MissingSavedGameLeadsToTheModeSelection)
{
    player.Begin(ENumGameStyle::Classic);
    LeaveGame();
    // The menu is already open with its continue button when the data disappears, so the tap finds
    // nothing to load. The button must then go away and the modes be offered instead.
    GameLogic::Instance().DeleteGameData(ENumGameStyle::Classic);
    Tap("btn_continue");
    EXPECT_FALSE(player.Sees("btn_continue"));
    EXPECT_TRUE(player.Sees("btn_green_bg"));
}

TEST_F(MenuTest, HardIsUnlockedByAStageOfNormal)
{
    Tap("btn_new_game");
    EXPECT_EQ(player.Read("text_unlock"), "Clear stage 5 in Normal to open Hard");
    EXPECT_EQ(player.Read("btn_grey_bg/note"), "10x12");
    // A touch on the locked button reaches the card behind it, so it can't start a game.
    EXPECT_EQ(player.Touches("btn_grey_bg"), "card");

    Tap("btn_close");
    OpenHard();
    Tap("btn_new_game");
    EXPECT_FALSE(player.Sees("btn_grey_bg"));
    EXPECT_TRUE(player.Sees("btn_red_bg"));
}

// Presses a position, whichever node is there now.
void PressAt(Vec2 place)
{
    Scene::Press(place);
    Scene::Release(place);
}

TEST_F(MenuTest, TwoQuickTapsStartOneGame)
{
    RemoteConfigManager::Instance().iads = RemoteIadsConfig{};
    auto ads = FakeAdsSdk::Install(); // the popup stays open while an ad runs
    player.Wait(0.1f);
    Tap("btn_new_game");
    // Measured while the popup is untouched. PressAt then needs no node of that name, unlike a tap
    // by name.
    const Vec2 another = player.BoundsOf("btn_Purple_bg").Center();
    player.Tap("btn_green_bg");
    // The first tap has set the game data already, though the ad still runs. Finding the same
    // object after the ad proves that the second tap has not created another game.
    auto game = GameLogic::Instance().InGameData;
    player.Wait(0.1f);
    PressAt(another);
    ads->CloseAd(true);
    WaitForGame(ENumGameMode::Easy);
    EXPECT_EQ(GameLogic::Instance().InGameData, game);

    LeaveGame();
    const Vec2 again = player.BoundsOf("btn_continue").Center();
    player.Tap("btn_continue");
    game = GameLogic::Instance().InGameData;
    player.Wait(0.1f);
    PressAt(again);
    ads->CloseAd(true);
    WaitForGame(ENumGameMode::Easy);
    EXPECT_EQ(GameLogic::Instance().InGameData, game);
    // One ad for each start: the second taps must not have asked for more.
    EXPECT_EQ(ads->scenes, (std::vector<std::string>{"level_start", "level_continue"}));
}

TEST_F(MenuTest, ResultScreenStartsTheNextGame)
{
    player.Begin(ENumGameStyle::Classic);
    // Cleared by hand because the game is lost without being played. WaitForGame would also return
    // at once if the flag were still set from this game.
    GameLogic::Instance().IsGameActive = false;
    ClassicLogic::Instance().ProcessCareerFail(*GameLogic::Instance().InGameData);
    player.Wait(3);
    Tap("btn_new_game");
    player.Tap("btn_Purple_bg");
    WaitForGame(ENumGameMode::Normal);
}

TEST_F(MenuTest, LockedJourneyShowsItsCondition)
{
    Tap("btn_journey");
    EXPECT_EQ(player.Read("txt_lock"), "Classic stages until it opens: 15");
    EXPECT_FALSE(player.Sees("btn_new_game"));

    JourneyLogic::UpdateJourneyUnlock(); // as after a cleared stage
    // One stage is counted by now, so 3 - 1 = 2 are left.
    RemoteConfigManager::Instance().journey = {.enable = true, .validation = 3};
    // The page is left and opened again, so that it is filled after the settings have changed.
    Tap("btn_classic");
    EXPECT_TRUE(player.Sees("btn_new_game"));
    Tap("btn_journey");
    EXPECT_EQ(player.Read("txt_lock"), "Classic stages until it opens: 2");

    RemoteConfigManager::Instance().journey = {.enable = false, .validation = 1}; // nothing opens it
    Tap("btn_classic");
    Tap("btn_journey");
    EXPECT_FALSE(player.Sees("txt_lock"));
}

TEST_F(MenuTest, JourneyPageUpdatesWhenNewLevelsArrive)
{
    ContentServer server;
    server.Publish("90000000", {"pond", "reed"}, ENumGameMode::SuperHard);
    // With 0 stages required the journey is open at once and shows a level instead of the lock.
    RemoteConfigManager::Instance().journey = {.enable = true, .validation = 0};
    Tap("btn_journey");
    EXPECT_TRUE(player.Sees("obj_level/normal"));
    RemoteConfigManager::Instance().level = RemoteLevelConfig{.prefix = server.Url(), .cfg_ver = "90000000"};
    // The new version takes effect through this event while the page stays open; the test never
    // leaves the page, so the page has to replace its level itself.
    App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
    player.Wait(2);
    EXPECT_TRUE(player.Sees("obj_level/superhard"));
}

TEST_F(MenuTest, GiftProgressShowsItsNumberAndThenGrows)
{
    JourneyLogic::ForceSaveJourneyUnlockShow();
    JourneyLogic::SaveCurrentStage(15);
    // Stage 15 is the current one, so 14 are cleared. Counted from the gift after level 10 that
    // makes 14 - 10 = 4 of 5 steps, and the bar ends at 4 / 5 = 0.8 of its width.
    JourneyModel::SetHasGetRewardLevel(12); // there are gifts after the levels 10 and 15
    const Ref<Node> bar = Scene::Root().Child("obj_progress_bar");
    // Read before the page opens, as the bar is resized from then on.
    const float fullWidth = bar->size.x;
    Scene::Root().Child("btn_journey")->clicked({});
    // Shorter than the wait in Tap, to catch the bar while it still grows: the number is final at
    // once, the width only later.
    player.Wait(0.2f);
    EXPECT_EQ(player.Read("txt_process"), "4/5");
    EXPECT_LT(bar->size.x, fullWidth * 0.8f);
    player.Wait(1.2f);
    EXPECT_FLOAT_EQ(bar->size.x, fullWidth * 0.8f);
}

TEST_F(MenuTest, EachTapOnTheGiftShowsItsContents)
{
    JourneyLogic::ForceSaveJourneyUnlockShow();
    JourneyLogic::SaveCurrentStage(13);
    JourneyModel::SetHasGetRewardLevel(12); // the next gift has 50 coins and an undo
    Tap("btn_journey");
    // Taps come in pairs, and the contents are counted after the first of each pair. The count
    // must be 3 in every round, so parts that pile up from earlier rounds would be noticed.
    for (int taps = 0; taps < 3; ++taps)
    {
        Tap("btn_gift_pack");
        const auto contents = Scene::Root().Child("bubble")->Children();
        EXPECT_EQ(std::ranges::count_if(contents, [](const Ref<Node>& part) { return part->Shown(); }), 3);
        EXPECT_GT(player.BoundsOf("bubble").Size().x, 0);
        Tap("btn_gift_pack");
    }
}

TEST_F(MenuTest, ShowsTheTopScoresOfEachMode)
{
    ModeTopData& top = *PlayerData::Instance().GetModeTopData(ENumGameMode::Normal);
    // Each record has its own value, so a label that shows the wrong one is noticed.
    top.daily.topScore = 1, top.weekly.topScore = 20, top.monthly.topScore = 300, top.yearly.topScore = 4000;
    top.allTimeTopScore = 50000;
    top.onceCareerTopStage = 6;
    // Joins the six labels into one string, each followed by a space, which is why the expected
    // strings end with one.
    auto numbers = [&] {
        std::string all;
        for (const char* name :
             {"txt_daily", "txt_weekly", "txt_monthly", "txt_yearly", "txt_career", "txt_career_stage"})
            all += player.Read(name) + " ";
        return all;
    };
    Tap("btn_statistics");
    // The popup opens on another mode, which must not show the scores of Normal.
    EXPECT_EQ(numbers(), "0 0 0 0 0 0 ");
    Tap("obj_tab_2");
    EXPECT_EQ(numbers(), "1 20 300 4,000 50,000 6 ");
    EXPECT_TRUE(player.Sees("obj_tab_2/SelectBtn"));
    EXPECT_FALSE(player.Sees("obj_tab_1/SelectBtn"));
}

TEST_F(MenuTest, SettingsSurviveARestart)
{
    Tap("btn_setting");
    for (const char* row : {"btn_sound", "btn_music", "btn_vibration"})
        Tap(row);
    // The switches were only tapped, so after the restart their state can come only from what was
    // stored.
    player.Restart();
    player.Wait(0.5f);
    // These two hold the opposite of the switch: true means that the sound is off.
    EXPECT_TRUE(App::Audio->UIMute.Get() && App::Audio->BGMMute.Get());
    EXPECT_FALSE(VibrationManager::IsVibrationOn());

    Tap("btn_setting");
    EXPECT_TRUE(player.Sees("btn_sound/switch_toggle/img_switch_off"));
    Tap("btn_sound");
    EXPECT_TRUE(player.Sees("btn_sound/switch_toggle/img_switch_on"));
    EXPECT_TRUE(player.Sees("btn_music/switch_toggle/img_switch_off"));
    // Only the sound is switched back on; the music has to stay off, as the two are independent.
    EXPECT_FALSE(App::Audio->UIMute.Get());
}

TEST_F(MenuTest, ContactUsOpensAMailAndShowsTheAddress)
{
    Tap("btn_setting");
    Tap("btn_contact_us");
    EXPECT_TRUE(ThisDevice().openedLink.starts_with("mailto:"));
    EXPECT_TRUE(player.Read("txt_tip").starts_with("support@")) << player.Read("txt_tip");
}

TEST_F(MenuTest, SettingsFooterOpensLinksAndDebugTools)
{
    Tap("btn_setting");
    Tap("btn_policy");
    EXPECT_EQ(ThisDevice().openedLink, sdk::KivoSdk::Details().PolicyUrl);
    Tap("btn_terms");
    EXPECT_EQ(ThisDevice().openedLink, sdk::KivoSdk::Details().TermsUrl);
    // Ten taps on the version flip the debug mode. The result is the mode after them: true for the
    // first series, false for the second.
    auto tapTenTimes = [&] {
        for (int i = 0; i < 10; ++i)
            player.Tap("txt_version");
        return sdk::KivoSettings::Instance().DebugMode.Get();
    };
    EXPECT_TRUE(tapTenTimes());
    EXPECT_TRUE(PlayerData::Instance().CheatingEnabled().Get());
    EXPECT_FALSE(tapTenTimes());
}

TEST_F(MenuTest, HowToPlayKeepsTheRunningGame)
{
    player.Begin(ENumGameStyle::Classic, ENumGameMode::Normal);
    // A score that a new game would not have, to recognize the same game after the tutorial.
    GameLogic::Instance().AddScore(40);
    App::UI->OpenAsync<SettingsView>({.startStyle = ENumGameStyle::Classic});
    player.Wait(0.5f);
    Tap("btn_how_to_play");
    player.Wait(3);
    ASSERT_TRUE(GuideLogic::Instance().IsGuideActive());
    EXPECT_FALSE(App::UI->GetUI<SettingsView>());

    // Ends the tutorial without playing it, after which the interrupted game has to return by
    // itself.
    GuideLogic::Instance().CompleteGuide(0);
    player.Wait(1);
    WaitForGame(ENumGameMode::Normal);
    EXPECT_EQ(GameLogic::Instance().InGameData->Score, 40);
}

TEST_F(MenuTest, WorksAfterRandomTaps)
{
    const char* buttons[]{"btn_setting", "btn_statistics", "btn_new_game",
                          "btn_journey", "btn_classic",    "btn_close"};
    for (int i = 0; i < 300; ++i)
    {
        const char* button = buttons[Random::Int(0, std::size(buttons))];
        // A button that is covered by something else is skipped, as a player couldn't press it
        // either.
        if (player.Sees(button) && player.Touches(button) == button)
            player.Tap(button);
        // Up to 0.3 seconds, less than the pause in Tap, so that taps also come while a popup is
        // still opening or closing.
        player.Wait(Random::Float(0, 0.3f));
    }
    player.Wait(1);
    // Closes whatever the random taps have left open, so that the final start of a game begins at
    // the menu.
    for (const char* button : {"btn_close", "btn_action"})
        while (player.Sees(button))
            Tap(button);
    Tap("btn_classic");
    Tap("btn_new_game");
    player.Tap("btn_green_bg");
    WaitForGame(ENumGameMode::Easy);
}

TEST_F(MenuTest, NoticeClosesByItself)
{
    App::UI->OpenAsync<NoticePopView>({.text = "Hello"});
    // The notice is still there after 1.5 seconds and gone after 3.5.
    player.Wait(1.5f);
    EXPECT_EQ(player.Read("txt_tip"), "Hello");
    player.Wait(2);
    EXPECT_FALSE(App::UI->GetUI<NoticePopView>());
}

} // namespace
} // namespace game
