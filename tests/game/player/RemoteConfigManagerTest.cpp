/*
 * Checks when remote values reach the game. Fetch writes the answer to a file in the data folder
 * and makes the sdk manager fetch it; the tests then read the values from the game's own manager
 * and count the events in fetchCount. The first successful fetch of a start is applied at once,
 * and the next start begins with the cached values.
 */
#include "game/player/RemoteConfigManager.h"

#include "GamePlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/App.h"
#include "game/player/EventDefines.h"
#include "sdk/core/config/RemoteConfigManager.h"

namespace game
{
namespace
{

struct RemoteConfigManagerTest : testing::Test
{
    GamePlayer player;
    int fetchCount = 0;

    RemoteConfigManagerTest() { Listen(); }

    // Called again after a restart when a test goes on counting; fetchCount keeps its value.
    // Events during the wait are not counted, as the listener is added after it.
    void Listen()
    {
        player.Wait(0.5f);
        App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, App::Instance, [this] { ++fetchCount; });
    }

    static std::string Remote() { return ThisDevice().dataFolder + "/remote_config.json"; }

    static void Fetch(const std::string& values)
    {
        Files::Write(Remote(), values);
        sdk::RemoteConfigManager::Instance().ForceFetch();
    }
};

TEST_F(RemoteConfigManagerTest, OnlyTheFirstFetchIsApplied)
{
    const RemoteConfigManager& config = RemoteConfigManager::Instance();
    EXPECT_EQ(config.iads->validation, 7) << "as it was shipped";
    EXPECT_EQ(config.propAdd.shuffle_count, 1);
    // This is no JSON. It sends no event and does not use up the one fetch that may change the
    // prices.
    Fetch("nothing");
    player.Errors();
    EXPECT_EQ(fetchCount, 0);
    Fetch(R"({"economy_config": {"hint_price": 90}})");
    EXPECT_EQ(config.economy.hint_price, 90);
    // A value that the answer leaves out stays as it was shipped.
    EXPECT_EQ(config.economy.undo_price, 50);
    Fetch(R"({"economy_config": {"hint_price": 80}})");
    EXPECT_EQ(config.economy.hint_price, 90) << "prices don't change while somebody plays";
    EXPECT_EQ(fetchCount, 1);
}

TEST_F(RemoteConfigManagerTest, FailedFetchKeepsTheCachedConfig)
{
    Fetch(R"({"journey_config": {"enable": true, "validation": 3}})");
    Files::Remove(Remote());
    player.Restart();
    Listen();
    const RemoteConfigManager& config = RemoteConfigManager::Instance();
    EXPECT_EQ(config.journey.validation, 3);
    // The 1 was counted before the restart.
    EXPECT_EQ(fetchCount, 1) << "nothing was fetched in this start";
    Fetch(R"({"journey_config": {"enable": true, "validation": 4}})");
    EXPECT_EQ(config.journey.validation, 4);
    EXPECT_EQ(fetchCount, 2);
}

TEST_F(RemoteConfigManagerTest, InvalidConfigKeepsItsPreviousValues)
{
    Fetch(R"({"economy_config": {"hint_price": "cheap"}, "journey_config": {"validation": 3}})");
    for (const char* start : {"this", "next"}) // the next one reads the cached values
    {
        const RemoteConfigManager& config = RemoteConfigManager::Instance();
        // Only the section with the bad value falls back to 150; the other section of the same
        // answer is applied.
        EXPECT_EQ(config.economy.hint_price, 150) << start;
        EXPECT_EQ(config.journey.validation, 3) << start;
        EXPECT_GE(player.Errors().size(), 1u) << start;
        player.Restart();
        player.Wait(0.5f);
    }
    player.Errors();
}

TEST_F(RemoteConfigManagerTest, InvalidAdsConfigStopsItsAdsAtTheNextStart)
{
    Fetch(R"({"iads_config": "", "bads_config": false})");
    EXPECT_EQ(RemoteConfigManager::Instance().iads->validation, 7);
    EXPECT_EQ(RemoteConfigManager::Instance().bads->win_count, 3);
    player.Restart();
    player.Wait(0.5f);
    // Unlike the prices, which fall back to earlier values, these pointers become null, but not
    // before the restart.
    EXPECT_FALSE(RemoteConfigManager::Instance().iads);
    EXPECT_FALSE(RemoteConfigManager::Instance().bads);
    player.Errors();
}

} // namespace
} // namespace game
