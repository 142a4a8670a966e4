/*
 * Sends requests straight to a TestAds object, with no bridge or SDK between, and compares its
 * answers as text. Its events come back through a callback that collects their types in one
 * string, while a screen that only counts takes the ads. Loading and showing happen over time, so
 * the tests advance the clock before they look at events or at the screen.
 */
#include "phone/TestAds.h"

#include "kit/Player.h"
#include "sdk/core/channel/KivoChannel.h"
#include <gtest/gtest.h>

namespace phone
{
namespace
{

using sdk::KivoMap;
using sdk::KivoValue;

struct TestAdsTest : testing::Test, engine::Service
{
    // Play returns a finished task, so an ad ends at once and without a reward. That is why no
    // onUserRewarded is expected below.
    struct FakeScreen : TestAds::Screen
    {
        int shown = 0; // full-screen ads
        engine::Task Play(TestAds::Ad, std::function<void()>, std::function<void()>) override
        {
            ++shown;
            return {};
        }
        void ShowBanner(bool, std::function<void()>) override {}
    };

    engine::Player player;
    std::string events;
    std::shared_ptr<FakeScreen> screen = std::make_shared<FakeScreen>();
    // Declared last, as its callback writes to events and it needs the screen at construction.
    TestAds ads{[this](const KivoValue& event) { events += event["type"].ToText() + " "; }, screen};

    // Returns the response as JSON, or the error code.
    std::string Ask(const std::string& method, KivoMap arguments = {})
    {
        try
        {
            // JSON puts text answers in quotes, so the state "idle" can't be mistaken for an error
            // code such as bad_argument.
            return engine::ToJson(
                ads.HandleRequest(KivoMap{{"method", method}, {"args", std::move(arguments)}}));
        }
        catch (const sdk::RemoteCallException& refusal)
        {
            return refusal.Error.Code;
        }
    }
};

TEST_F(TestAdsTest, ResponsesFollowTheProtocol)
{
    // The rows run in order on the same object and build on each other: initialize fails before
    // setMockAdsConfig and succeeds after it, and the refused createRewardedAd uses up no number,
    // so the next one still returns 1.
    struct
    {
        const char* method;
        KivoMap arguments;
        const char* answer;
    } cases[]{
        {"", {}, "bad_envelope"},
        {"frobnicate", {}, "unknown_method"},
        {"hideRewardedAd", {{"engineId", 1}}, "unknown_method"},
        {"getRewardedAd", {{"engineId", 1}}, "unknown_method"},
        {"initialize", {{"profileJson", "{}"}}, "not_implemented"},
        {"setMockAdsConfig", {{"configJson", R"({"enable_mock": true})"}}, "null"},
        {"initialize", {{"profileJson", "{}"}}, "true"},
        {"isTablet", {}, "false"},
        {"openDebugger", {}, "null"},
        {"createRewardedAd", {{"configJson", ""}}, "bad_argument"},
        {"createRewardedAd", {{"configJson", R"({"config": {}})"}}, "1"},
        {"initializeRewardedAd", {{"engineId", 1}}, "true"},
        {"getRewardedAdState", {{"engineId", 2}}, "bad_argument"},
        {"getRewardedAdState", {{"engineId", 1}}, R"("idle")"},
        {"showRewardedAd", {{"engineId", 1}}, "false"},
        {"loadRewardedAd", {{"engineId", 1}}, "true"},
        {"getRewardedAdState", {{"engineId", 1}}, R"("loading")"},
    };
    for (const auto& [method, arguments, answer] : cases)
        EXPECT_EQ(Ask(method, arguments), answer) << method;
    player.Wait(2);
    EXPECT_EQ(Ask("showRewardedAd", {{"engineId", 1}}), "true");
    // The answer true only accepts the request; the screen is used in a later frame.
    player.Wait(0.1f);
    EXPECT_EQ(screen->shown, 1);
    EXPECT_EQ(events, "onAdLoaded onAdDisplayed onAdRevenuePaid onAdHidden ");
}

TEST_F(TestAdsTest, DestroyedAdSendsNoEvents)
{
    Ask("createBannerAd", {{"configJson", "{}"}});
    Ask("loadBannerAd", {{"engineId", 1}});
    // The load is still running here, so its end must find the ad gone and stay silent.
    Ask("destroyBannerAd", {{"engineId", 1}});
    player.Wait(2);
    EXPECT_EQ(events, "");
    EXPECT_EQ(ads.All().size(), 0);
}

TEST_F(TestAdsTest, AdDestroyedInTheFrameOfShowIsNotShown)
{
    Ask("createRewardedAd", {{"configJson", "{}"}});
    Ask("loadRewardedAd", {{"engineId", 1}});
    player.Wait(2);
    EXPECT_EQ(Ask("showRewardedAd", {{"engineId", 1}}), "true");
    Ask("destroyRewardedAd", {{"engineId", 1}});
    player.Wait(0.1f);
    EXPECT_EQ(screen->shown, 0);
    EXPECT_EQ(ads.All().size(), 0);
}

} // namespace
} // namespace phone
