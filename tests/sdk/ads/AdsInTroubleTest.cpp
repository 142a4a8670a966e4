/*
 * Plays randomly chosen actions against ads that fail at random and checks after each frame that
 * no request waits too long, that rewards match the coins granted and that no banner outlives its
 * page. One global probability, trouble, drives the failures: the host loses or repeats traffic,
 * the viewer closes ads early and the fixture alters answers and events. PlayToTheEnd then sets it
 * to 0 and lets things settle before it checks the final state.
 */
#include "AdsPlayer.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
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
float trouble = 0; // probability of each failure

bool GoesWrong(float times = 1)
{
    // The factor scales the common probability: with trouble 0.2, GoesWrong(0.5f) is true in about
    // 10% of calls. With trouble 0 nothing fails, as the drawn number isn't below 0.
    return Float(0, 1) < trouble * times;
}

// How a phone numbers the loaded ads.
enum class TraceIds { OneRow, OneRowForEachFormat, AlwaysZero, AlwaysTheSame, None };
bool AreUnique(TraceIds ids)
{
    return ids == TraceIds::OneRow || ids == TraceIds::OneRowForEachFormat;
}

// Drops some requests, and drops, delays, repeats or reorders events.
struct BadHost : phone::NativeHost, engine::Service
{
    TraceIds traceIds = TraceIds::OneRow;
    int rewards = 0; // reported to the game, each counted once

    void PostFrame(KivoBytes frame) override
    {
        if (!GoesWrong(0.01f))
            NativeHost::PostFrame(std::move(frame));
    }

    // Takes the event by value because the coroutine may still need it long after the call has
    // returned.
    Task Bring(KivoMap event)
    {
        const bool isReward = event["type"].ToText() == "onUserRewarded";
        if (GoesWrong())
            co_await engine::RealSeconds(Float(0, 0.8f));
        const bool isLost = GoesWrong(0.5f);
        if (!isLost)
        {
            rewards += isReward;
            Notify("ads.event.relay", event);
        }
        // A second sending is a repeat if the first got through, and a late delivery if it was
        // lost. A lost reward is not sent later, since rewards hasn't counted it and the
        // comparison with coins would fail.
        if (!GoesWrong(0.5f) || (isLost && isReward))
            co_return;
        if (AreUnique(traceIds)) // otherwise nobody could tell whether a late one belongs to the next ad
            co_await engine::RealSeconds(Float(0, 20));
        Notify("ads.event.relay", event);
    }
};

// Watches some ads to the end and closes others too early.
struct BadEyes : AdsPlayer::FakeAdScreen
{
    Task Play(TestAds::Ad film, std::function<void()> reward, std::function<void()>) override
    {
        Cover cover;
        const bool toTheEnd = !GoesWrong(), isRewarded = film.format == "Rewarded";
        co_await engine::RealSeconds(toTheEnd ? Float(5, 30) : Float(0, 5));
        if (!toTheEnd || !isRewarded)
            co_return;
        reward();
        co_await engine::RealSeconds(GoesWrong() ? Float(0, 3) : 0); // the player closes it later
    }
};

struct AdsInTroubleTest : AdsPlayer
{
    struct Request
    {
        Future<AdsResult> result;
        float seconds = 0; // for which the player has waited: without those in which an ad was on screen
    };
    struct Loads
    {
        long long latest = 0, count = 0;
    };

    std::shared_ptr<BadHost> post;
    std::vector<Request> asked;
    int coins = 0;
    float speed = 1;                    // of the game's time
    bool isCovered = false;             // by a full-screen ad
    bool isStuck = false;               // the phone reports all ads as showing
    std::map<std::string, Loads> loads; // by format
    bool isPageOpen = false;
    double pageClosedAt = 0;

    // Delegates so that one host object goes to the base class and, with its own type, to post.
    AdsInTroubleTest() : AdsInTroubleTest(std::make_shared<BadHost>(), std::make_shared<BadEyes>()) {}
    AdsInTroubleTest(std::shared_ptr<BadHost> bad, std::shared_ptr<BadEyes> badEyes)
        : AdsPlayer(bad, badEyes), post(bad)
    {
        static unsigned games = 0; // other seeds with --gtest_repeat and --gtest_shuffle
        // With a random_seed of 3, the second fixture of the process gets 30002.
        engine::Random::Seed(unsigned(testing::UnitTest::GetInstance()->random_seed()) * 10'000 + ++games);
        Log::SetRuntimeLevel(LogLevel::Fatal);
        engine::ThisDevice().paused.Connect(&engine::Scene::Root(),
                                            [this](bool paused) { isCovered = paused; });
        // With trouble 0.2, about 4% of the loads take 3 to 40 s and the others at most 3 s.
        ads->simulateOutcome = [](const TestAds::Ad&) {
            return TestAds::SimulatedOutcome{GoesWrong(0.2f) ? Float(3, 40) : Float(0.1f, 3), !GoesWrong(),
                                             !GoesWrong()};
        };
    }
    ~AdsInTroubleTest() override
    {
        // Order matters: failures stop first, and the scene ends while the members of this class
        // still exist. The base destructor ends it too, but only after they are gone.
        trouble = 0;
        engine::Scene::End();
        player.Errors();
        Log::SetRuntimeLevel(LogLevel::Verbose);
    }

    KivoValue Answer(const KivoValue& payload) override
    {
        if (GoesWrong(0.03f))
            throw RemoteCallException({"unhandled", "busy", {}});
        const std::string method = payload["method"].ToText();
        // Once a show request has triggered it, this stays true for later requests until trouble
        // is 0.
        isStuck = trouble > 0 && (isStuck || (method.starts_with("show") && GoesWrong(0.1f)));
        return isStuck && method.starts_with("get") ? KivoValue("showing") : AdsPlayer::Answer(payload);
    }

    void Tell(KivoValue event) override
    {
        KivoMap told = *event.If<KivoMap>();
        const char* key = told.Find("ad") ? "ad" : "loadFailedInfo";
        KivoMap ad = *told[key].If<KivoMap>();
        if (post->traceIds == TraceIds::None)
            ad.Remove("context");
        else
            ad.Set("context", KivoMap{{"ad_trace_id", NumberOf(ad)}});
        told.Set(key, ad);
        post->Bring(told);
    }
    long long NumberOf(const KivoMap& ad)
    {
        const long long id = ad["context"]["ad_trace_id"].ToInt();
        auto& [latest, count] = loads[ad["ad_type"].ToText()];
        // Counts a new load when the id differs from the last one of its format. Rewarded 1,
        // banner 2, rewarded 3 become rewarded 1, banner 1, rewarded 2, and further events of one
        // load keep its number.
        count += std::exchange(latest, id) != id;
        return post->traceIds == TraceIds::OneRow                ? id
               : post->traceIds == TraceIds::OneRowForEachFormat ? count
               : post->traceIds == TraceIds::AlwaysTheSame       ? 7
                                                                 : 0;
    }

    void Pass(float seconds)
    {
        // Advances by 30 frames per second. A failed ASSERT leaves only this function, so Play
        // also asks HasFatalFailure.
        for (int frame = 0; float(frame) < seconds * 30; ++frame)
        {
            engine::Scene::Frame(1 / 30.f);
            std::erase_if(asked, [](const Request& request) { return !request.result.Running(); });
            // Time counts only at speed 1 or more and with no ad on screen; 15.1 leaves three
            // frames of slack over 15 s.
            for (Request& request : asked)
                ASSERT_LE(request.seconds += speed < 1 || isCovered ? 0 : 1 / 30.f, 15.1f)
                    << "the game stands still";
            // Holds after each frame, so a reward must be granted in the frame in which its event
            // is sent.
            ASSERT_EQ(post->rewards, coins);
            if (!isPageOpen && engine::Clock::Real() > pageClosedAt + (trouble > 0 ? 120 : 0.5))
                ASSERT_NE(eyes->banner, "shown") << "its page is closed";
        }
    }

    void TurnThePage()
    {
        isPageOpen = !isPageOpen;
        pageClosedAt = engine::Clock::Real();
        isPageOpen ? Controller().BannerProcessResumed() : Controller().BannerProcessPaused();
    }

    // A game asks only when ads are available.
    void Ask(AdType type)
    {
        if (!AdsManager::Instance().IsInitialized())
            return;
        asked.push_back({type == AdType::Rewarded
                             ? Controller().CheckAndShowRewarded("revive", [this] { ++coins; })
                             : Controller().CheckAndShowInterstitialAd("next_stage")});
    }

    void DoSomething()
    {
        const int what = Int(0, 10);
        if (what < 3)
            Ask(AdType::Rewarded);
        else if (what < 5)
            Ask(AdType::Interstitial);
        else if (what < 8)
            TurnThePage();
        else if (what == 8)
        {
            // The first factor can be 0, which stops the game's time while real time goes on.
            engine::Clock::SetSpeed(speed = float(Int(0, 2)) * Float(0.5f, 3));
            Pass(Float(0, 20));
            engine::Clock::SetSpeed(speed = 1);
        }
        else
        {
            SetNetworks({});
            Pass(Float(0, 30));
            SetNetworks({NetworkConnection::Wifi});
        }
    }

    void Play(int steps)
    {
        Start();
        for (int step = 0; step < steps && !HasFatalFailure(); ++step)
        {
            DoSomething();
            // In about 30% of the steps the pause is under 0.2 s, so the next action falls into
            // the middle of the last one.
            Pass(Float(0, 1) < 0.3f ? Float(0, 0.2f) : Float(0, 12));
        }
    }

    void PlayToTheEnd(float wrong)
    {
        trouble = wrong;
        Play(200);
        trouble = 0;
        if (isPageOpen)
            TurnThePage();
        // The tolerance for the banner has just dropped from 120 to 0.5 s, so the moment of
        // closing is moved a minute ahead.
        pageClosedAt += 60; // a lost request times out after 30 s
        Pass(200);
        EXPECT_EQ(asked.size(), 0) << "somebody waits for ever";
        EXPECT_GT(coins, 0);
        EXPECT_EQ(On("Rewarded").state, "loaded");
        EXPECT_NE(eyes->banner, "shown");
        EXPECT_LE(ads->All().size(), wrong > 0 ? 6u : 3u) << "advertisements that nobody has any more";
    }
};

TEST_F(AdsInTroubleTest, None)
{
    PlayToTheEnd(0);
}
TEST_F(AdsInTroubleTest, Some)
{
    PlayToTheEnd(0.05f);
}
// Ends after a few steps, perhaps with requests still open, so the destructor has to cope with
// whatever is running.
TEST_F(AdsInTroubleTest, TheProgramEndsAtAnyMoment)
{
    trouble = 0.2f;
    Play(Int(0, 8));
}

struct AdsInALotOfTroubleTest : AdsInTroubleTest, testing::WithParamInterface<TraceIds>
{
};
TEST_P(AdsInALotOfTroubleTest, WhateverThePhoneCounts)
{
    // Set before the game starts, so that all events of a run are numbered alike.
    post->traceIds = GetParam();
    PlayToTheEnd(0.2f);
}
INSTANTIATE_TEST_SUITE_P(, AdsInALotOfTroubleTest,
                         testing::Values(TraceIds::OneRow, TraceIds::OneRowForEachFormat,
                                         TraceIds::AlwaysZero, TraceIds::AlwaysTheSame, TraceIds::None),
                         [](const auto& ids) { return engine::ToText(ids.param); });

} // namespace
} // namespace sdk
