/*
 * Runs a game of random steps, such as showing ads, opening pages, changing the speed of time or
 * losing the network, while each layer fails with a probability derived from failureRate.
 * RequestAd adds futures to openRequests; RunFor advances time, removes the finished ones and
 * checks the rest after each frame. PlayToTheEnd plays with failures, switches them off and then
 * expects a recovery: no open request, a loaded rewarded ad and no banner on screen.
 */
#include "AdsPlayer.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Random.h"
#include "sdk/core/log/Log.h"

// Randomized tests with failing ads: no request may hang forever, and each reward is granted exactly once.
namespace sdk
{

using engine::Future;
using engine::Task;
using engine::Random::Float;
using engine::Random::Int;
using phone::TestAds;

namespace
{
float failureRate = 0; // probability of each failure

bool Fails(float times = 1)
{
    // A factor below 1 makes a failure rarer than the common rate: at 0.2, Fails(0.03f) hits about
    // 0.6% of calls. At rate 0 it is false for every draw.
    return Float(0, 1) < failureRate * times;
}

// How a phone numbers the loaded ads.
enum class TraceIds { OneSequence, OneSequencePerFormat, AlwaysZero, AlwaysTheSame, None };
bool AreUnique(TraceIds ids)
{
    return ids == TraceIds::OneSequence || ids == TraceIds::OneSequencePerFormat;
}

// Drops some requests, and drops, delays, repeats or reorders events.
struct UnreliableHost : phone::NativeHost, engine::Service
{
    TraceIds traceIds = TraceIds::OneSequence;
    int rewards = 0; // reported to the game, each counted once

    void PostFrame(KivoBytes frame) override
    {
        if (!Fails(0.01f))
            NativeHost::PostFrame(std::move(frame));
    }

    Task Deliver(KivoMap event)
    {
        const bool isReward = event["type"].ToText() == "onUserRewarded";
        // The delay comes before the event is counted and sent, so a later event can overtake this
        // one.
        if (Fails())
            co_await engine::RealSeconds(Float(0, 0.8f));
        const bool isLost = Fails(0.5f);
        if (!isLost)
        {
            // Counts here and not at the repeat below, so a reward sent twice still has to give
            // one coin.
            rewards += isReward;
            Notify("ads.event.relay", event);
        }
        // At rate 0.2, about one event in ten is sent again or, if lost at first, arrives late. A
        // lost reward is dropped for good, so that the count stays right.
        if (!Fails(0.5f) || (isLost && isReward))
            co_return;
        if (AreUnique(traceIds)) // otherwise a late event could belong to the next ad
            co_await engine::RealSeconds(Float(0, 20));
        Notify("ads.event.relay", event);
    }
};

// Watches some ads to the end and closes others too early.
struct UnreliableViewer : AdsPlayer::FakeAdScreen
{
    Task Play(TestAds::Ad ad, std::function<void()> reward, std::function<void()>) override
    {
        Cover cover;
        const bool watchesToTheEnd = !Fails(), isRewarded = ad.format == "Rewarded";
        co_await engine::RealSeconds(watchesToTheEnd ? Float(5, 30) : Float(0, 5));
        if (!watchesToTheEnd || !isRewarded)
            co_return;
        // The reward is sent while the ad is still open, so the end may follow up to 3 s later.
        reward();
        co_await engine::RealSeconds(Fails() ? Float(0, 3) : 0); // the player closes it later
    }
};

struct AdsStressTest : AdsPlayer
{
    struct Request
    {
        Future<AdsResult> result;
        float seconds = 0; // for which the player has waited: without those in which an ad was on screen
    };
    struct Loads
    {
        // The last id seen from the test ads, and how often it has changed so far.
        long long latest = 0, count = 0;
    };

    // The same object as host in the base class, kept with its own type to reach traceIds, rewards
    // and Deliver.
    std::shared_ptr<UnreliableHost> unreliableHost;
    std::vector<Request> openRequests;
    int coins = 0;
    float speed = 1;                    // of the game's time
    bool isAdOnScreen = false;          // a full-screen ad
    bool isStuck = false;               // the phone reports all ads as showing
    std::map<std::string, Loads> loads; // by format
    bool isPageOpen = false;
    double pageClosedAt = 0;

    AdsStressTest() : AdsStressTest(std::make_shared<UnreliableHost>(), std::make_shared<UnreliableViewer>())
    {
    }
    AdsStressTest(std::shared_ptr<UnreliableHost> host, std::shared_ptr<UnreliableViewer> viewer)
        : AdsPlayer(host, viewer), unreliableHost(host)
    {
        static unsigned games = 0; // other seeds with --gtest_repeat and --gtest_shuffle
        // The counter gives each fixture of the process its own sequence: with random_seed 0 the
        // first two get the seeds 1 and 2.
        engine::Random::Seed(unsigned(testing::UnitTest::GetInstance()->random_seed()) * 10'000 + ++games);
        Log::SetRuntimeLevel(LogLevel::Fatal);
        engine::ThisDevice().paused.Connect(&engine::Scene::Root(),
                                            [this](bool paused) { isAdOnScreen = paused; });
        ads->simulateOutcome = [](const TestAds::Ad&) {
            return TestAds::SimulatedOutcome{Fails(0.2f) ? Float(3, 40) : Float(0.1f, 3), !Fails(), !Fails()};
        };
    }
    ~AdsStressTest() override
    {
        // Resets the global, which would otherwise carry over into the next test, and lets
        // everything finish without new failures.
        failureRate = 0;
        // Must happen here: callbacks above capture this, and unreliableHost is destroyed before
        // the base destructor runs.
        engine::Scene::End();
        player.Errors();
        Log::SetRuntimeLevel(LogLevel::Verbose);
    }

    KivoValue HandleRequest(const KivoValue& payload) override
    {
        if (Fails(0.03f))
            throw RemoteCallException({"unhandled", "busy", {}});
        const std::string method = payload["method"].ToText();
        // Latched by a show request and released only when failureRate is 0. While it holds,
        // requests starting with "get" are answered here and don't reach the test ads.
        isStuck = failureRate > 0 && (isStuck || (method.starts_with("show") && Fails(0.1f)));
        return isStuck && method.starts_with("get") ? KivoValue("showing")
                                                    : AdsPlayer::HandleRequest(payload);
    }

    void SendEvent(KivoValue event) override
    {
        KivoMap changed = *event.If<KivoMap>();
        // Events without an ad entry, such as those of a failed load, carry their ad under
        // loadFailedInfo.
        const char* key = changed.Find("ad") ? "ad" : "loadFailedInfo";
        KivoMap ad = *changed[key].If<KivoMap>();
        if (unreliableHost->traceIds == TraceIds::None)
            ad.Remove("context");
        else
            ad.Set("context", KivoMap{{"ad_trace_id", TraceIdOf(ad)}});
        changed.Set(key, ad);
        unreliableHost->Deliver(changed);
    }
    long long TraceIdOf(const KivoMap& ad)
    {
        const long long id = ad["context"]["ad_trace_id"].ToInt();
        auto& [latest, count] = loads[ad["ad_type"].ToText()];
        // The exchange returns the id before, so only the first event of a new load raises count.
        // If the first two banners have the ids 4 and 6, they become 1 and 2.
        count += std::exchange(latest, id) != id;
        return unreliableHost->traceIds == TraceIds::OneSequence            ? id
               : unreliableHost->traceIds == TraceIds::OneSequencePerFormat ? count
               : unreliableHost->traceIds == TraceIds::AlwaysTheSame        ? 7
                                                                            : 0;
    }

    void RunFor(float seconds)
    {
        for (int frame = 0; float(frame) < seconds * 30; ++frame)
        {
            engine::Scene::Frame(1 / 30.f);
            std::erase_if(openRequests, [](const Request& request) { return !request.result.Running(); });
            // Waiting is counted in frames of 1/30 s, but not while the game's time is slowed or
            // stopped or an ad covers the game.
            for (Request& request : openRequests)
                ASSERT_LE(request.seconds += speed < 1 || isAdOnScreen ? 0 : 1 / 30.f, 15.1f)
                    << "the game stands still";
            ASSERT_EQ(unreliableHost->rewards, coins);
            // With failures the request to hide may be lost, so the banner gets 120 s instead of
            // 0.5 s.
            if (!isPageOpen && engine::Clock::Real() > pageClosedAt + (failureRate > 0 ? 120 : 0.5))
                ASSERT_NE(screen->banner, "shown") << "its page is closed";
        }
    }

    void TogglePage()
    {
        isPageOpen = !isPageOpen;
        pageClosedAt = engine::Clock::Real();
        isPageOpen ? Controller().BannerProcessResumed() : Controller().BannerProcessPaused();
    }

    // A game asks only when ads are available.
    void RequestAd(AdType type)
    {
        if (!AdsManager::Instance().IsInitialized())
            return;
        openRequests.push_back({type == AdType::Rewarded
                                    ? Controller().CheckAndShowRewarded("revive", [this] { ++coins; })
                                    : Controller().CheckAndShowInterstitialAd("next_stage")});
    }

    void DoSomething()
    {
        const int choice = Int(0, 10);
        if (choice < 3)
            RequestAd(AdType::Rewarded);
        else if (choice < 5)
            RequestAd(AdType::Interstitial);
        else if (choice < 8)
            TogglePage();
        else if (choice == 8)
        {
            // Assigns speed inside the call, so RunFor and the clock work with the same value;
            // both go back to 1 afterwards.
            engine::Clock::SetSpeed(speed = float(Int(0, 2)) * Float(0.5f, 3));
            RunFor(Float(0, 20));
            engine::Clock::SetSpeed(speed = 1);
        }
        else
        {
            SetNetworks({});
            RunFor(Float(0, 30));
            SetNetworks({NetworkConnection::Wifi});
        }
    }

    void Play(int steps)
    {
        Start();
        // A failed ASSERT in RunFor returns only from RunFor, so the loop has to look for it.
        for (int step = 0; step < steps && !HasFatalFailure(); ++step)
        {
            DoSomething();
            RunFor(Float(0, 1) < 0.3f ? Float(0, 0.2f) : Float(0, 12));
        }
    }

    void PlayToTheEnd(float rate)
    {
        failureRate = rate;
        Play(200);
        failureRate = 0;
        if (isPageOpen)
            TogglePage();
        // Without failures RunFor allows only 0.5 s, too little for a hide request that was lost
        // just before they were switched off.
        pageClosedAt += 60; // a lost request times out after 30 s
        RunFor(200);
        EXPECT_EQ(openRequests.size(), 0) << "a request never completes";
        EXPECT_GT(coins, 0);
        EXPECT_EQ(LatestAd("Rewarded").state, "loaded");
        EXPECT_NE(screen->banner, "shown");
        EXPECT_LE(ads->All().size(), rate > 0 ? 6u : 3u) << "unused ads are destroyed";
    }
};

TEST_F(AdsStressTest, WithoutFailures)
{
    PlayToTheEnd(0);
}
TEST_F(AdsStressTest, WithSomeFailures)
{
    PlayToTheEnd(0.05f);
}
// Destroys the fixture with requests, loads and events possibly under way; with 0 steps it ends
// right after Start.
TEST_F(AdsStressTest, ProgramMayEndAtAnyMoment)
{
    failureRate = 0.2f;
    Play(Int(0, 8));
}

struct AdsStressTestWithTraceIds : AdsStressTest, testing::WithParamInterface<TraceIds>
{
};
TEST_P(AdsStressTestWithTraceIds, WithManyFailures)
{
    // Must precede PlayToTheEnd, since the first load already produces numbered events.
    unreliableHost->traceIds = GetParam();
    PlayToTheEnd(0.2f);
}
INSTANTIATE_TEST_SUITE_P(, AdsStressTestWithTraceIds,
                         testing::Values(TraceIds::OneSequence, TraceIds::OneSequencePerFormat,
                                         TraceIds::AlwaysZero, TraceIds::AlwaysTheSame, TraceIds::None),
                         [](const auto& ids) { return engine::ToText(ids.param); });

} // namespace
} // namespace sdk
