/*
 * Checks when timers call their handler, and that a handler may restart, destroy or replace its
 * own timer. The player advances the time, and the fixture's `calls` counts what has fired.
 */
#include "sdk/core/lifecycle/UniTimer.h"

#include "engine/tasks/Clock.h"
#include "kit/Player.h"
#include "sdk/core/log/Log.h"
#include <gtest/gtest.h>
#include <optional>

namespace sdk
{

struct UniTimerTest : testing::Test
{
    engine::Player player;
    int calls = 0;
    std::function<void()> count = [this] { ++calls; };
};

TEST_F(UniTimerTest, RunsInRealTime)
{
    // The game clock stands still, yet the timers must go on.
    engine::Clock::SetSpeed(0);
    UniTimer once = UniTimer::Delayed(1, count), often = UniTimer::Periodic(0.5, count);
    player.Wait(2);
    EXPECT_EQ(calls, 0);
    once.Start();
    EXPECT_TRUE(once.IsActive());
    player.Wait(0.9f);
    EXPECT_EQ(calls, 0);
    player.Wait(0.2f);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(once.IsActive());
    often.Start();
    player.Wait(2.1f);
    // One call of `once` and four of `often`, at 0.5, 1, 1.5 and 2 seconds.
    EXPECT_EQ(calls, 5);
    often.Dispose();
    // A disposed timer can't be started again.
    often.Start();
    player.Wait(2);
    EXPECT_EQ(calls, 5);
}

TEST_F(UniTimerTest, SecondStartIsIgnored)
{
    UniTimer timer = UniTimer::Periodic(1, count);
    timer.Start();
    timer.Start();
    EXPECT_EQ(Log::DumpRecords().back().message, "Timer already started.");
    player.Wait(1.1f);
    EXPECT_EQ(calls, 1);
}

TEST_F(UniTimerTest, RoundsToMilliseconds)
{
    UniTimer timer = UniTimer::Periodic(0.0125, count); // 12.5 ms rounds to 12
    timer.Start();
    // One long frame makes up for all the calls that were due: 1200 ms / 12 ms = 100. An interval
    // of 12.5 ms would give 96.
    engine::Scene::Frame(1.2001f);
    EXPECT_EQ(calls, 100);
}

TEST_F(UniTimerTest, HandlerMayRestartTheTimer)
{
    UniTimer timer = UniTimer::Delayed(1, [&] {
        if (++calls < 3)
            timer.Start();
    });
    timer.Start();
    player.Wait(5);
    EXPECT_EQ(calls, 3);
}

TEST_F(UniTimerTest, HandlerMayDestroyOrReplaceTheTimer)
{
    std::optional<UniTimer> timer;
    // The captured text is read after the timer is gone, so the timer must keep its handler alive
    // during the call.
    timer = UniTimer::Periodic(1, [&, text = std::string(50, 'x')] {
        timer.reset();
        calls += int(text.size()); // the lambda is still alive
    });
    timer->Start();
    player.Wait(5);
    EXPECT_EQ(calls, 50);

    // The replacement is never started, so `count` doesn't run and `calls` stays at 50.
    UniTimer other = UniTimer::Periodic(1, [&] { other = UniTimer::Delayed(1, count); });
    other.Start();
    player.Wait(5);
    EXPECT_EQ(calls, 50);
}

} // namespace sdk
