/*
 * Checks that work handed over from other threads runs on the main thread, and that results and
 * exceptions get back to the caller. Queued work runs during frames, so the main thread has to
 * keep running them while another thread waits for an answer.
 */
#include "sdk/core/lifecycle/MainThreadDispatcher.h"

#include "kit/Player.h"
#include <gtest/gtest.h>

namespace sdk
{

struct MainThreadDispatcherTest : testing::Test
{
    engine::Player player;

    // Runs `work` on another thread, and frames until it has finished.
    void RunOnOtherThread(std::function<void()> work)
    {
        std::future<void> done = std::async(std::launch::async, std::move(work));
        while (done.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
            engine::Scene::Frame(0.01f);
        // Rethrows what `work` threw, which would otherwise go unnoticed.
        done.get();
    }
};

TEST_F(MainThreadDispatcherTest, InvokeReturnsTheResultOrRethrows)
{
    EXPECT_EQ(MainThreadDispatcher::Invoke([] { return 1; }), 1); // runs at once on the main thread
    RunOnOtherThread([] {
        EXPECT_TRUE(MainThreadDispatcher::Invoke([] { return engine::IsOnMainThread(); }));
        EXPECT_THROW(MainThreadDispatcher::Invoke([] { throw std::runtime_error("broken"); }),
                     std::runtime_error);
    });
}

TEST_F(MainThreadDispatcherTest, InvokeThrowsIfTheProgramEnds)
{
    auto answer =
        std::async(std::launch::async, [] { return MainThreadDispatcher::Invoke([] { return 1; }); });
    // Each new player restarts the program and drops queued calls. This is repeated because the
    // first restart may come before the thread has queued its call.
    while (answer.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready)
        engine::Player next;
    EXPECT_THROW(answer.get(), std::future_error);
}

TEST_F(MainThreadDispatcherTest, SwitchRunsAtOnceOnTheMainThread)
{
    bool isDone = false;
    SwitchToMainThreadIfNeeded([&] { isDone = true; });
    EXPECT_TRUE(isDone);
    // Off the main thread the work is only queued, so `isDone` stays true until the next frame.
    std::thread([&] { SwitchToMainThreadIfNeeded([&] { isDone = !engine::IsOnMainThread(); }); }).join();
    EXPECT_TRUE(isDone);
    engine::Scene::Frame(0.01f);
    EXPECT_FALSE(isDone);
}

} // namespace sdk
