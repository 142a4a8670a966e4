/*
 * Drives the debug tools as a tester would: the Debug button, the code that unlocks them, and rows
 * with a title, a button and sometimes a field. The fixture starts with a known code and enables
 * cheating; Open unlocks the panel when asked, Row scrolls to a title, and Press types and taps
 * there. The tests then read the effect from the game's own singletons or from the screen. The
 * Debug button also closes an open panel, so Open expects a closed one.
 */
#include "game/screens/debug/DebugView.h"

#include "ScreenPlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Log.h"
#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/resources/GameSettingData.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/MainBarLogic.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "sdk/debug/console/KivoDebugConsole.h"
#include "sdk/debug/panel/OptionRows.h"

namespace game
{

struct DebugViewTest : testing::Test
{
    ScreenPlayer player;

    DebugViewTest()
    {
        SetCode("123456");
        player.Wait(1);
        PlayerData::Instance().SetCheatingEnabled(true);
    }

    static void SetCode(const std::string& digits) // the debug code of this build
    {
        GameSettingData::Setting().builtinInfo = {{"debugCode", digits}};
    }
    // The six digits followed by the local hour, such as 12345614 at 14:30. It is built anew for
    // each use because the hour moves on.
    static std::string Code() { return "123456" + Clock::FormatDate("%H", Clock::Local(Clock::UnixMs())); }
    void Type(const std::string& field, const std::string& text)
    {
        player.Tap(field);
        // Four backspaces make room for the new text, so the field may hold up to four characters
        // before; the line break confirms.
        Scene::Type("\b\b\b\b" + text + "\n");
    }

    void Open()
    {
        player.Tap("DebugButton");
        player.Wait(0.5f);
        // The code is asked for only the first time, so later calls go straight to the panel.
        if (player.Sees("obj_pwd_mask"))
            Type("obj_pwd/text", Code());
        // ASSERT leaves only Open itself; the calling test goes on.
        ASSERT_FALSE(player.Sees("obj_pwd_mask"));
    }

    // Scrolls to the row first.
    std::string Row(const std::string& title)
    {
        Ref<sdk::OptionRows> rows = Scene::Root().Child<sdk::OptionRows>("DebugView/debug_panel/panel/rows");
        // A row is found only once it has been scrolled near, so this moves down by 500 and waits
        // until the row exists. The title has to be one of the panel's, because nothing else ends
        // the loop.
        for (rows->offset = 0; player.Wait(0.05f), !rows->node.FindChild(title);)
            rows->offset += 500;
        return "DebugView/debug_panel/panel/rows/content/" + title;
    }
    void Press(const std::string& title, const std::string& typed = "")
    {
        if (!typed.empty())
            Type(Row(title) + "/input/text", typed);
        player.Tap(Row(title) + "/button");
        player.Wait(0.5f);
    }
};

TEST_F(DebugViewTest, CodeIsAskedForOnlyOnce)
{
    player.Tap("DebugButton");
    player.Wait(0.5f);
    // The digits without the hour are refused with an error; the full code is then found even with
    // other text around it.
    Type("obj_pwd/text", "123456");
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_TRUE(player.Sees("obj_pwd_mask"));
    Type("obj_pwd/text", "my " + Code() + "!");
    EXPECT_FALSE(player.Sees("obj_pwd_mask"));
    player.Tap("DebugButton");
    player.Wait(0.5f);
    EXPECT_FALSE(App::UI->GetUI<DebugView>());

    player.Restart();
    SetCode("123456");
    player.Wait(1);
    // 24 hours in milliseconds: the unlocking survives both the restart and the next day.
    Clock::SetUnixMs(Clock::UnixMs() + 86'400'000);
    player.Tap("DebugButton");
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("obj_pwd_mask"));
    player.Tap("DebugView/debug_panel/panel/bar/btn_close");

    // Turning cheating off takes the button away and forgets the unlocking, so the code is asked
    // for again.
    PlayerData::Instance().SetCheatingEnabled(false);
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("DebugButton"));
    PlayerData::Instance().SetCheatingEnabled(true);
    player.Wait(0.1f);
    player.Tap("DebugButton");
    player.Wait(0.5f);
    EXPECT_TRUE(player.Sees("obj_pwd_mask"));
}

TEST_F(DebugViewTest, StaysLockedWithoutAValidCode)
{
    for (const char* code : {"", "12345", "1234567", "12345x"})
    {
        SetCode(code);
        // Turned off and on so that the button is decided on anew with this code.
        for (bool isEnabled : {false, true})
            PlayerData::Instance().SetCheatingEnabled(isEnabled);
        player.Wait(0.1f);
        EXPECT_FALSE(player.Sees("DebugButton")) << code;
        App::UI->OpenAsync<DebugView>(); // opening it directly doesn't work either
        player.Wait(0.5f);
        // Offers the normal code and one made of the invalid digits plus the hour: 12345 at 14:30
        // gives "12345614 1234514". Neither may open the panel.
        Type("obj_pwd/text", Code() + " " + code + Code().substr(6));
        EXPECT_TRUE(player.Sees("obj_pwd_mask")) << code;
        EXPECT_EQ(player.Errors().size(), 1u);
    }
}

TEST_F(DebugViewTest, AddsPropsAndCoins)
{
    PlayerData& data = PlayerData::Instance();
    Open();
    for (auto [title, prop] : {std::pair("Add Hint", &data.HintProp),
                               {"Add Hammer", &data.HammerProp},
                               {"Add Undo", &data.UndoProp},
                               {"Add Shuffle", &data.ShuffleProp}})
    {
        const int before = prop->Count();
        Press(title);
        EXPECT_EQ(prop->Count(), before + 1) << title;
    }
    const int coins = data.CoinData.Coin();
    // Each bad amount must leave the balance alone, or the sum would differ from 500; the last one
    // doesn't fit into 32 bits.
    for (const char* typed : {"", "0", "-5", "5x", "500", "99999999999"}) // only 500 is valid
        Press("Add Coin", typed);
    EXPECT_EQ(data.CoinData.Coin(), coins + 500);
}

TEST_F(DebugViewTest, OpensOtherToolsAndScreens)
{
    Open();
    Press("Kivo Debug Console");
    EXPECT_TRUE(player.Sees("ads_status"));
    Press("Kivo Debug Console");
    EXPECT_FALSE(player.Sees("ads_status"));
    Press("Log Console");
    LogKit::W("it rains");
    player.Wait(0.5f);
    EXPECT_TRUE(player.Sees("it rains/texts"));
    player.Tap("debugger_root/panel/bar/btn_close");
    player.Wait(0.5f);
    std::string logged;
    // logged is declared first so that it outlives the listener, which writes into it.
    auto listening = Log::AddListener([&](Log::Kind, std::string_view text) { logged += text; });
    Press("Send Log To TQM");
    EXPECT_NE(logged.find("文件发送失败！"), logged.npos) << "no chat is set";
    Press("Show FPS");
    EXPECT_TRUE(player.Sees("FPS/FPS"));
    Press("Show FPS");
    EXPECT_FALSE(player.Sees("FPS"));

    Press("Journey Unlock Debug");
    EXPECT_FALSE(player.Sees("btn_journey/select/icon_tab_bar/icon_lock_02"));
    for (auto [title, mode] : {std::pair("Classic Open Debug", EMainBarMode::Classic),
                               {"Journey Open Debug", EMainBarMode::Journey}})
    {
        Press(title);
        EXPECT_EQ(MainBarLogic::Instance().MainMode, mode);
    }
    Press("Journey Level Debug", "27");
    EXPECT_EQ(player.Read("obj_level/normal/label"), "Level 27");
    Press("Open Rating");
    EXPECT_TRUE(player.Sees("RatingView"));
}

TEST_F(DebugViewTest, ConsoleFollowsTheLogAboveAHomeBar)
{
    ThisDevice().safeArea = {.bottom = 60, .top = 90};
    // A hundred lines are meant to overfill the list, so that the new one is visible only if the
    // console has scrolled to its end, above the home bar.
    for (int i = 0; i < 100; ++i)
        LogKit::I("line " + ToText(i));
    sdk::KivoDebugConsole::Instance().ShowConsole();
    player.Wait(1);
    LogKit::I("it rains");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("it rains/texts"));
}

TEST_F(DebugViewTest, ConsoleCanBeClosedWhileItRefreshes)
{
    for (int frames = 1; frames <= 20; ++frames) // it refreshes in one of them
    {
        sdk::KivoDebugConsole::Instance().ShowConsole();
        player.Wait(float(frames) / 60);
        // A fresh line gives the console something to refresh just before it closes.
        LogKit::I("it rains");
        Scene::PressBackKey();
        player.Wait(0.1f);
    }
    EXPECT_TRUE(player.Errors().empty());
}

TEST_F(DebugViewTest, ButtonCoversNoOtherInArabic)
{
    // The game takes the device's language when it starts, hence the restart. Setting it back
    // afterwards doesn't change the running game, as the next check shows.
    ThisDevice().language = "ar";
    player.Restart();
    SetCode("123456");
    player.Wait(1);
    ThisDevice().language = "en";
    EXPECT_TRUE(App::Localization->CurrentIsRTLLanguage());
    Open();
    Press("Journey Open Debug");
    EXPECT_TRUE(App::UI->GetUI<DebugView>()) << "the Debug button closes it";
}

TEST_F(DebugViewTest, ChangesSettingsOfTheGame)
{
    Open();
    DEZIroReduvav& ads = DEZIroReduvav::Instance();
    Press("Ads Show");
    EXPECT_FALSE(ads.IsOpenAdsFunction());
    Press("Ads Show");
    EXPECT_TRUE(ads.IsOpenAdsFunction());

    ConfigManager& configs = ConfigManager::Instance();
    // A second style with index 1 makes 1 a valid choice and leaves 2 as the first that must be
    // refused.
    configs.tileStyles.push_back(configs.tileStyles[0]);
    configs.tileStyles[1].index = 1;
    Press("Change Tile Style", "1");
    EXPECT_EQ(configs.CurrentTileStyle().index, 1);
    Press("Change Tile Style", "2");
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_EQ(configs.CurrentTileStyle().index, 1);

    // The forced fetch must pick up the 77 from this file.
    Files::Write(ThisDevice().dataFolder + "/remote_config.json",
                 R"({"economy_config": {"level_reward": 77}})");
    Press("Force Fetch Remote Config");
    EXPECT_EQ(RemoteConfigManager::Instance().economy.level_reward, 77);

    ModeTopData& top = *PlayerData::Instance().GetModeTopData(ENumGameMode::Easy);
    top.CheckIsTopScore(100);
    Press("Delete Score Record");
    EXPECT_EQ(top.allTimeTopScore, 0);
}

TEST_F(DebugViewTest, ShowsRemoteConfigAndAnalyticsEvents)
{
    Open();
    Press("Remote Config Debug");
    EXPECT_EQ(Scene::Root().Child("RemoteConfigDebugView/debug_panel/panel/rows/content")->Children().size(),
              12u);
    player.Tap("back_home_config/button");
    player.Wait(0.3f);
    // The dialog shows the value with line breaks and indents, while the copied text is the
    // compact form.
    EXPECT_EQ(player.Read("RemoteConfigDebugView/debug_panel/dialog/card/text/content/txt_content"),
              "{\n  \"validation\": 5\n}");
    player.Tap("RemoteConfigDebugView/debug_panel/dialog/card/buttons/btn_ok");
    player.Wait(0.3f);
    EXPECT_EQ(ThisDevice().copiedText, R"({"validation":5})");
    player.Tap("RemoteConfigDebugView/debug_panel/panel/bar/btn_close");
    player.Wait(0.5f);

    Press("Statistics Record Data");
    // The row of the last event, number 119, must be at the end of the list even after this many.
    for (int i = 0; i < 120; ++i)
        StatisticsManager::LogUserActionSettingClk("press " + ToText(i));
    player.Wait(0.1f);
    const auto rows = Scene::Root().Child("StatisticsDebugView/debug_panel/panel/rows/content")->Children();
    EXPECT_NE(rows.back()->name.find("press 119"), std::string::npos) << rows.back()->name;
}

TEST_F(DebugViewTest, EndsTheCurrentStage)
{
    player.Begin(ENumGameStyle::Classic);
    Open();
    EXPECT_EQ(player.Read(Row("Show Stage Name") + "/input/text"),
              GameLogic::Instance().InGameData->StageName);
    const int level = JourneyLogic::CurrentStage();
    Press("Journey Level Debug", "99");
    EXPECT_EQ(JourneyLogic::CurrentStage(), level) << "not during a game";
    player.Wait(3); // until the notice has closed
    Press("Complete Stage");
    EXPECT_TRUE(player.Sees("StageResultView"));
    player.Wait(5);
    EXPECT_EQ(GameLogic::Instance().InGameData->Stage, 2);

    App::UI->CloseAll();
    player.Begin(ENumGameStyle::Classic);
    Open();
    Press("End Game");
    player.Wait(4);
    EXPECT_EQ(App::UI->GetTopUI()->node.name, "CareerResultView");

    App::UI->CloseAll();
    player.Begin(ENumGameStyle::Journey);
    Open();
    Press("Complete Stage");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("WellDoneView"));
    // The stage is already won, so neither button may end it a second time or remove its save.
    for (const char* again : {"Complete Stage", "End Game"})
    {
        Open();
        Press(again);
    }
    EXPECT_EQ(StatisticsManager::BPlay(), 2) << "each stage ends once";
    EXPECT_TRUE(GameLogic::Instance().HasSavedGame(ENumGameStyle::Journey));
    Open();
    Press("Delete Current Career Data");
    EXPECT_FALSE(GameLogic::Instance().HasSavedGame(ENumGameStyle::Journey));
}

} // namespace game
