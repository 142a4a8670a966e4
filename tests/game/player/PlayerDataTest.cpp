/*
 * Checks the player data through its single instance: the mail to the support, the days since the
 * installation and the best scores of the modes. The tests move the clock or restart the player in
 * between, so the values have to be right in the running game as well as after they were loaded
 * again.
 */
#include "game/player/PlayerData.h"

#include "GamePlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Clock.h"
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
    const std::string& mail = ThisDevice().openedLink;
    EXPECT_TRUE(mail.starts_with("mailto:support@")) << mail;
    // The values are percent-encoded, or the & in the subject would start a new field of the link:
    // %26 is the &, %3A a colon and %0A a line break.
    for (const std::string& part :
         {std::string("?subject=A%20%26%20B&body="),
          "USER_ID%3A" + sdk::AccountDataStore::Instance().Uid() + "%0A",
          "DEVICEID%3A" + sdk::AccountDataStore::Instance().CurrentDevice.DeviceId + "%0A"})
        EXPECT_NE(mail.find(part), std::string::npos) << mail;
    EXPECT_TRUE(mail.ends_with("Where%20is%20my%20coin%3F")) << mail;
}

TEST(PlayerDataTest, CountsDaysSinceTheInstallation)
{
    constexpr long long Minute = 60'000, LateInTheEvening = 1'798'761'540'000; // 2026-12-31 23:59 UTC
    GamePlayer player;
    Clock::SetUnixMs(LateInTheEvening);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 0);
    // One minute is enough, as midnights are counted and not spans of 24 hours.
    Clock::SetUnixMs(LateInTheEvening + Minute);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 1);
    player.Restart();
    Clock::SetUnixMs(LateInTheEvening + 2 * 24 * 60 * Minute);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 2);
    // A clock before the installation gives 0 and not a negative count.
    Clock::SetUnixMs(0);
    EXPECT_EQ(PlayerData::Instance().GetDaysSinceFirstInstall(), 0);
}

TEST(PlayerDataTest, DailyScoreIsResetAtMidnight)
{
    GamePlayer player;
    Clock::SetUnixMs(1'798'761'540'000); // 2026-12-31 23:59 UTC
    PlayerData::Instance().GetModeTopData(ENumGameMode::Easy)->CheckIsTopScore(300);
    Clock::SetUnixMs(Clock::UnixMs() + 24 * 60 * 60'000);
    // There is no restart before this check: the running game has to drop the score of the day,
    // too.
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
    // Pausing has to save what is still unsaved, without waiting for another score.
    ThisDevice().paused.Set(true);
    EXPECT_TRUE(Files::Exists(file));
}

} // namespace
} // namespace game
