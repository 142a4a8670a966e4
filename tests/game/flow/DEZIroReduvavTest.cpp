/*
 * Checks when the game shows ads and what a player gets for them. The fake ad SDK records the
 * requested scenes and lets a test pay the reward or close the ad by hand, while FailingAdsSdk
 * answers without having an ad to show. Requests go through DEZIroReduvav, whose decisions rest on
 * the remote configuration, the number of cleared stages and the clock. The tests start a player
 * first and install the SDK after it, with waits in between for the setup.
 */
#include "game/flow/DEZIroReduvav.h"

#include "FakeAdsSdk.h"
#include "engine/host/Device.h"
#include "engine/host/Log.h"
#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/LaunchState.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/LoadingView.h"
#include "game/screens/common/NoticePopView.h"
#include "game/screens/menu/SettingsView.h"
#include "screens/ScreenPlayer.h"
#include "screens/TestDevices.h"

namespace game
{
namespace
{

TEST(DEZIroReduvavTest, InterstitialAdsKeepTheirMinimumInterval)
{
    struct Case
    {
        int clearedStages, gap;
        enum { None, BetweenGames, ForAReward } last;
        bool isWatched;
        // Counted from the end of the last ad to the new request; negative if the clock was set
        // back in the meantime.
        int secondsAgo;
        bool isShown;
    };
    // The limits lie between neighbouring rows: 6 stages are too few and 7 enough, 119 seconds too
    // early and 120 enough. A watched reward ad counts like one between games. A gap of 0 ends the
    // waiting, but the stages are still required.
    for (const Case& test : {Case{6, 120, Case::None, true, 0, false},
                             {7, 120, Case::None, true, 0, true},
                             {7, 120, Case::BetweenGames, true, 119, false},
                             {7, 120, Case::BetweenGames, true, 120, true},
                             {7, 120, Case::ForAReward, true, 119, false},
                             {7, 120, Case::ForAReward, true, 120, true},
                             {7, 120, Case::ForAReward, false, 1, true},       // closed early: doesn't count
                             {7, 120, Case::ForAReward, true, -86'400, false}, // the clock was set back
                             {7, 0, Case::BetweenGames, true, 0, true},
                             {6, 0, Case::None, true, 0, false}})
    {
        SCOPED_TRACE(testing::Message() << test.clearedStages << " stages, " << test.gap << " s, last "
                                        << test.last << " " << test.secondsAgo << " s ago");
        GamePlayer player;
        player.Wait(0.5f);
        auto ads = FakeAdsSdk::Install();
        player.Wait(0.1f);
        DEZIroReduvav& logic = DEZIroReduvav::Instance();
        RemoteConfigManager::Instance().iads = {.validation = 7, .imp_gap_s = test.gap};
        for (int i = 0; i < test.clearedStages; ++i)
            StatisticsManager::UpdateBPlay();
        if (test.last == Case::BetweenGames)
            logic.ShowInterstitialAd("level_start");
        if (test.last == Case::ForAReward)
            logic.ShowRewardedAd("revive", [] {});
        player.Wait(0.1f);
        const long long over = 1'772'000'000'000; // a whole second, as the game counts those
        Clock::SetUnixMs(over - 60'000);
        // The interval has to be counted from the closing of the ad. Counted from this reward, the
        // case with 119 seconds would have 179, and the ad would be shown.
        if (test.last == Case::ForAReward && test.isWatched)
            ads->Reward(); // a minute before the player closes the ad
        Clock::SetUnixMs(over);
        if (test.last != Case::None)
            ads->CloseAd(test.isWatched);
        player.Wait(1.6f);
        // Set after the wait, so that its 1.6 seconds don't add to the interval.
        Clock::SetUnixMs(over + test.secondsAgo * 1000);

        ads->scenes.clear();
        logic.ShowInterstitialAd("level_start");
        player.Wait(0.1f);
        EXPECT_EQ(ads->scenes.size(), test.isShown);
    }
}

TEST(DEZIroReduvavTest, RewardIsPaidWhileTheAdIsStillOpen)
{
    GamePlayer player;
    player.Wait(0.5f);
    auto ads = FakeAdsSdk::Install();
    player.Wait(0.1f);
    int coins = 0;
    auto earned = DEZIroReduvav::Instance().ShowRewardedAd("revive", [&] { ++coins; });
    player.Wait(0.1f);
    for (int twice = 0; twice < 2; ++twice)
        ads->Reward();
    EXPECT_EQ(coins, 1);
    // The coin is paid already, but the request runs until the ad closes. The second reward pays
    // nothing, and closing the ad as unwatched doesn't take the result back.
    EXPECT_TRUE(earned.Running());
    ads->CloseAd(false);
    player.Wait(0.1f);
    EXPECT_EQ(earned.Result(), true);
    EXPECT_EQ(coins, 1);
}

// Ads that never load, or aren't even created.
struct FailingAdsSdk : sdk::KivoAdsSdk
{
    bool isStuck = false;

    struct FailingAd : sdk::Ads
    {
        using Ads::Ads;
        // Reports success without a change of state, so whoever waits for the ad to become ready
        // waits in vain.
        Future<sdk::AdCause> RequestLoad() override { co_return sdk::AdCause::Success; }
        Future<sdk::AdCause> RequestShow(std::string) override { co_return sdk::AdCause::Success; }
        Future<bool> RequestHide() override { co_return true; }
        Future<sdk::AdState> GetState() override { co_return state.Get(); }
    };
    Future<bool> InitSdk(sdk::KivoUser) override { co_return true; }
    Future<std::shared_ptr<sdk::Ads>> GetAds(sdk::AdType type, std::string) override
    {
        // Keeps the caller waiting for ten minutes, far longer than the test lets pass.
        if (isStuck)
            co_await RealSeconds(600);
        auto& ad = ads[type];
        if (!ad)
            ad = std::make_shared<FailingAd>(type);
        co_return ad;
    }
    Future<sdk::KivoValue> Invoke(std::string, sdk::KivoValue) override { co_return sdk::KivoValue(); }

    std::map<sdk::AdType, std::shared_ptr<FailingAd>> ads;
};

TEST(DEZIroReduvavTest, AdThatDoesNotLoadEndsWithANotice)
{
    GamePlayer player;
    player.Wait(0.5f);
    FakeAdsSdk::Install(); // simulates a network
    // Takes the place of the SDK that Install has set up, while the simulated network stays.
    sdk::AdsManager::Instance().Prepare(std::make_shared<FailingAdsSdk>());
    sdk::AdsManager::Instance().Initialize();
    player.Wait(0.5f);
    auto earned = DEZIroReduvav::Instance().ShowRewardedAd("revive", [] {});
    player.Wait(5);
    // The loading view is still there after 5 seconds and gone after 10.7, so the wait for the ad
    // has to end in between. The request then results in false, and a notice tells the player.
    EXPECT_TRUE(App::UI->GetUI<LoadingView>());
    player.Wait(5.7f);
    EXPECT_FALSE(App::UI->GetUI<LoadingView>());
    EXPECT_TRUE(App::UI->GetUI<NoticePopView>());
    EXPECT_EQ(earned.Result(), false);
}

TEST(DEZIroReduvavTest, GameStartsEvenIfItsAdIsStuck)
{
    ScreenPlayer player;
    player.Wait(0.5f);
    FakeAdsSdk::Install(); // simulates a network
    // With no stages and no gap required, an ad is due even before the very first game.
    RemoteConfigManager::Instance().iads = {.validation = 0, .imp_gap_s = 0};
    auto stuck = std::make_shared<FailingAdsSdk>();
    sdk::AdsManager::Instance().Prepare(stuck);
    sdk::AdsManager::Instance().Initialize();
    player.Wait(0.5f);
    // Turned on after the setup, which can thus complete normally; from here on a call of GetAds
    // hangs.
    stuck->isStuck = true;
    player.Begin(ENumGameStyle::Classic); // expects that it begins
}

// Their configuration may take seconds to arrive, for which the first game would wait.
TEST(DEZIroReduvavTest, AdsAreCreatedBeforeTheFirstGame)
{
    GamePlayer player;
    player.Wait(0.5f);
    auto ads = FakeAdsSdk::Install();
    player.Wait(0.5f);
    EXPECT_TRUE(ads->HasCreated(sdk::AdType::Interstitial));
    EXPECT_TRUE(ads->HasCreated(sdk::AdType::Banner));
}

TEST(DEZIroReduvavTest, BannerIsShownOnlyWithTheBoard)
{
    ScreenPlayer player;
    player.Wait(0.5f);
    auto ads = FakeAdsSdk::Install();
    // Gives the banner half a second to appear or go before it looks.
    auto sees = [&](bool expected, const char* when) {
        player.Wait(0.5f);
        EXPECT_EQ(ads->isBannerShown, expected) << when;
    };
    for (int stage = 0; stage < 2; ++stage)
        StatisticsManager::UpdateBPlay();
    player.Begin(ENumGameStyle::Classic);
    sees(false, "too early");
    // The third cleared stage is the one the banner needs, and it must then appear on the board
    // that is already open.
    StatisticsManager::UpdateBPlay();
    sees(true, "enough stages are cleared");
    App::UI->OpenAsync<SettingsView>();
    sees(false, "settings");
    App::UI->Close<SettingsView>();
    sees(true, "back on the board");
    // CloseAll comes just 0.1 seconds after the settings were requested. The banner must not come
    // back for a board that is closed along with them.
    App::UI->OpenAsync<SettingsView>();
    player.Wait(0.1f);
    App::UI->CloseAll();
    sees(false, "everything is closed at once");
    player.Begin(ENumGameStyle::Classic);
    sees(true, "another game");
    std::string logged;
    auto listening = Log::AddListener([&](Log::Kind, std::string_view text) { logged += text; });
    DEZIroReduvav::Instance().SetOpenAdsFunction(false);
    sees(false, "ads are turned off");
    EXPECT_NE(logged.find("ShowBannerAd cannot show due to the debug switch"), logged.npos) << logged;
    DEZIroReduvav::Instance().SetOpenAdsFunction(true);
    sees(true, "ads are turned on again");
    GameLogic::Instance().EndGame(EEndPath::Exit);
    App::ChangeProcedure<LaunchState>();
    sees(false, "the menu");
    GuideLogic::Instance().ForceStartGuide(ENumGameStyle::Classic);
    sees(false, "the tutorial");
}

// The banner must not cover the props on any type of screen.
TEST(DEZIroReduvavTest, ScreensMakeRoomForTheBanner)
{
    ScreenPlayer player;
    player.UnlockProps();
    player.Begin(ENumGameStyle::Classic);
    auto ads = FakeAdsSdk::Install();
    player.Wait(0.5f);
    ASSERT_TRUE(ads->isBannerShown);
    for (const TestDevice& phone : TestDevices)
    {
        phone.Use();
        player.Wait(0.1f);
        // Canvas units per pixel. The height of the banner is meant for 160 dots per inch, so at
        // 320 it takes twice as many pixels. The unusable strip at the bottom of the screen is
        // added, and as y is 0 in the middle of the canvas, its lower edge lies at minus half the
        // height.
        const float unit = ThisDevice().CanvasSize().y / phone.pixels.y;
        const float top = -ThisDevice().CanvasSize().y / 2 +
                          (sdk::BannerHeight * phone.dpi / 160 + phone.safeArea.bottom) * unit;
        for (const char* name : {"obj_hint", "obj_shuffle", "obj_hammer"})
            EXPECT_GT(player.BoundsOf(name).min.y, top) << name << " on " << phone.name;
    }
}

} // namespace
} // namespace game
