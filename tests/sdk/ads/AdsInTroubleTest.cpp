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
    return Float(0, 1) < trouble * times;
}

// Drops some requests, and delays, repeats, reorders or drops some events.
struct BadHost : phone::NativeHost, engine::Service
{
    void PostFrame(KivoBytes frame) override
    {
        if (!GoesWrong(0.01f))
            NativeHost::PostFrame(std::move(frame));
    }

    Task Bring(KivoValue event)
    {
        const std::string type = event["type"].ToText();
        if (GoesWrong())
            co_await engine::RealSeconds(Float(0, 0.8f));
        if (type == "onUserRewarded" || type == "onAdLoadFailed" || !GoesWrong(0.1f))
            Notify("ads.event.relay", event);
        if (!GoesWrong(0.5f))
            co_return;
        co_await engine::RealSeconds(Float(0, 20));
        Notify("ads.event.relay", event);
    }
};

// Watches some ads to the end and closes others too early.
struct BadEyes : AdsPlayer::FakeAdScreen
{
    int earned = 0;

    Task Play(TestAds::Ad film, std::function<void()> reward, std::function<void()>) override
    {
        const bool toTheEnd = !GoesWrong(), isRewarded = film.format == "Rewarded";
        co_await engine::RealSeconds(toTheEnd ? Float(5, 30) : Float(0, 5));
        if (!toTheEnd || !isRewarded)
            co_return;
        ++earned;
        reward();
        co_await engine::RealSeconds(GoesWrong() ? Float(0, 3) : 0); // the player closes it later
    }
};

struct AdsInTroubleTest : AdsPlayer
{
    std::shared_ptr<BadHost> post;
    std::shared_ptr<BadEyes> watcher;
    std::vector<Future<AdsResult>> asked;
    int coins = 0, paidAtOnce = 0;
    bool isPageOpen = false;
    double pageClosedAt = 0;

    AdsInTroubleTest() : AdsInTroubleTest(std::make_shared<BadHost>(), std::make_shared<BadEyes>()) {}
    AdsInTroubleTest(std::shared_ptr<BadHost> bad, std::shared_ptr<BadEyes> badEyes)
        : AdsPlayer(bad, badEyes), post(bad), watcher(badEyes)
    {
        static unsigned games = 0; // other seeds with --gtest_repeat and --gtest_shuffle
        engine::Random::Seed(unsigned(testing::UnitTest::GetInstance()->random_seed()) * 10'000 + ++games);
        Log::SetRuntimeLevel(LogLevel::Fatal);
        ads->simulateOutcome = [](const TestAds::Ad&) {
            return TestAds::SimulatedOutcome{GoesWrong(0.2f) ? Float(3, 40) : Float(0.1f, 3), !GoesWrong(),
                                             !GoesWrong()};
        };
    }
    ~AdsInTroubleTest() override
    {
        trouble = 0;
        engine::Scene::End();
        player.Errors();
        Log::SetRuntimeLevel(LogLevel::Verbose);
    }

    KivoValue Answer(const KivoValue& payload) override
    {
        if (GoesWrong(0.03f))
            throw RemoteCallException({"unhandled", "busy", {}});
        return AdsPlayer::Answer(payload);
    }
    void Tell(KivoValue event) override { post->Bring(std::move(event)); }

    void Pass(float seconds)
    {
        for (int frame = 0; float(frame) < seconds * 30; ++frame)
        {
            engine::Scene::Frame(1 / 30.f);
            std::erase_if(asked, [this](const Future<AdsResult>& result) {
                if (result.Running())
                    return false;
                coins += result.Result()->Type == AdType::Rewarded && result.Result()->IsSuccess();
                return true;
            });
            ASSERT_GE(watcher->earned, coins) << "a reward came twice";
            ASSERT_LE(watcher->earned, coins + 1) << "a reward is lost";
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

    void DoSomething()
    {
        const int what = Int(0, 10);
        if (what < 3)
            asked.push_back(Controller().CheckAndShowRewarded("revive"));
        else if (what < 5)
            asked.push_back(Controller().CheckAndShowInterstitialAd("next_stage"));
        else if (what < 8)
            TurnThePage();
        else if (what == 8)
        {
            engine::Clock::SetSpeed(float(Int(0, 2)) * Float(0.5f, 3));
            Pass(Float(0, 20));
            engine::Clock::SetSpeed(1);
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
        Controller().userRewarded.Connect(&Controller(), [this] { ++paidAtOnce; });
        for (int step = 0; step < steps && !HasFatalFailure(); ++step)
        {
            DoSomething();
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
        pageClosedAt += 60; // a lost request times out after 30 s
        Pass(200);
        EXPECT_EQ(asked.size(), 0) << "somebody waits for ever";
        EXPECT_EQ(coins, watcher->earned);
        EXPECT_LE(paidAtOnce, coins);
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
TEST_F(AdsInTroubleTest, ALot)
{
    PlayToTheEnd(0.2f);
}
TEST_F(AdsInTroubleTest, TheProgramEndsAtAnyMoment)
{
    trouble = 0.2f;
    Play(Int(0, 8));
}

} // namespace
} // namespace sdk
