#include "game/player/PlayerData.h"

#include "GamePlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/RemoteConfigManager.h"
#include "sdk/core/account/AccountDataStore.h"
#include <filesystem>

namespace game
{
namespace
{

TEST(PlayerDataTest, SupportMailContainsMessageAndIds)
{
    GamePlayer player;
    player.Wait(0.5f);
    PlayerData::Instance().ContactUs("A & B", "Where is my coin?");
    const std::string& letter = ThisDevice().openedLink;
    EXPECT_TRUE(letter.starts_with("mailto:support@")) << letter;
    for (const std::string& part :
         {std::string("?subject=A%20%26%20B&body="),
          "USER_ID%3A" + sdk::AccountDataStore::Instance().Uid() + "%0A",
          "DEVICEID%3A" + sdk::AccountDataStore::Instance().CurrentDevice.DeviceId + "%0A"})
        EXPECT_NE(letter.find(part), std::string::npos) << letter;
    EXPECT_TRUE(letter.ends_with("Where%20is%20my%20coin%3F")) << letter;
}

TEST(PlayerDataTest, CountsDaysSinceTheInstallation)
{
    constexpr long long Minute = 60'000, LateInTheEvening = 1'798'761'540'000; // 2026-12-31 23:59 UTC
    GamePlayer player;
    Clock::SetUnixMs(LateInTheEvening);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 0);
    Clock::SetUnixMs(LateInTheEvening + Minute);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 1);
    player.Restart();
    Clock::SetUnixMs(LateInTheEvening + 2 * 24 * 60 * Minute);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 2);
    Clock::SetUnixMs(0);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 0);
}

TEST(PlayerDataTest, DailyScoreIsResetAtMidnight)
{
    GamePlayer player;
    Clock::SetUnixMs(1'798'761'540'000); // 2026-12-31 23:59 UTC
    PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->CheckIsTopScore(300);
    Clock::SetUnixMs(Clock::UnixMs() + 24 * 60 * 60'000);
    EXPECT_EQ(PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->daily.topScore, 0);
    PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->CheckIsTopScore(90);
    player.Restart();
    const ModeTopData& top = *PlayerData::Instance().GetModeTopData(ENumGameMode::Easy);
    EXPECT_EQ(top.daily.topScore, 90);
    EXPECT_EQ(top.allTimeTopScore, 300);
}

TEST(PlayerDataTest, FailedSaveIsRetriedOnPause)
{
    GamePlayer player;
    const std::string file = ThisDevice().dataFolder + "/HardModeTopData.json";
    std::filesystem::create_directory(file + ".new"); // writing fails, as on a full disk
    PlayerData::Instance().GetModeTopData(ENumGameMode::Hard)->CheckIsTopScore(300);
    EXPECT_FALSE(player.Errors().empty());
    std::filesystem::remove(file + ".new");
    ThisDevice().paused(true);
    EXPECT_TRUE(Files::Exists(file));
}

// Players who had these features before the popups about them existed must not see them announced as new.
TEST(IssueFixUtilTest, OldPlayersGetNoUnlockPopups)
{
    for (bool isOld : {false, true})
    {
        GamePlayer player;
        if (isOld)
            for (const char* marker : {"Hint_Unlock_Disabled", "Fix_Journey_Unlock_Disabled"})
                App::LocalStorage->DeleteKey(marker);
        player.Wait(0.5f);
        for (const char* news : {"Unlock_Hint", "Journey_Unlock_Show"})
            EXPECT_EQ(App::LocalStorage->GetData(news, false), isOld) << news;
        App::LocalStorage->SetData("Unlock_Hint", false);
        player.Restart();
        player.Wait(0.5f);
        EXPECT_FALSE(App::LocalStorage->GetData("Unlock_Hint", true)) << "that is done once";
    }
}

} // namespace
} // namespace game
