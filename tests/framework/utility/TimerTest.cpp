#include "framework/utility/Timer.h"
#include "engine/tree/Scene.h"
#include "framework/utility/UI.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

using namespace Utility;

struct TimerTest : testing::Test
{
    Player player;
    Ref<Node> owner = Scene::Root().Add("owner");
    std::string eventLog;

    std::function<void()> Say(std::string text)
    {
        return [this, text] { eventLog += text; };
    }
};

TEST_F(TimerTest, SetIntervalRepeatsAndCompletes)
{
    Timer::SetInterval(*owner, 100, Say("beat,"), Say("end"), 3);
    player.Wait(0.25f);
    EXPECT_EQ(eventLog, "beat,beat,");
    player.Wait(1);
    EXPECT_EQ(eventLog, "beat,beat,beat,end");
}

TEST_F(TimerTest, SetIntervalTimeEndsAfterTheTotalTime)
{
    for (int total : {250, 300})
    {
        eventLog.clear();
        Timer::SetIntervalTime(*owner, 100, Say("beat,"), total, Say("end"));
        player.Wait(1);
        EXPECT_EQ(eventLog, "beat,beat,beat,end") << total;
    }
}

TEST_F(TimerTest, EndlessIntervalRunsUntilItIsStopped)
{
    Task endless = Timer::SetInterval(*owner, 0, Say("."), Say("never"));
    Scene::Frame(0.1f);
    Scene::Frame(0.1f);
    EXPECT_EQ(eventLog, "..");
    endless.Stop();
    Scene::Frame(0.1f);
    EXPECT_EQ(eventLog, "..");
}

TEST_F(TimerTest, RunsWithoutACallback)
{
    Timer::SetInterval(*owner, 100, {}, Say("end"), 3);
    player.Wait(0.25f);
    EXPECT_EQ(eventLog, "");
    player.Wait(0.1f);
    EXPECT_EQ(eventLog, "end");
}

TEST_F(TimerTest, EndsWithItsOwner)
{
    Timer::SetTimeout(*owner, 100, Say("late,"));
    Timer::DelayFrame(*owner, 2, Say("second,"));
    Scene::Frame(0.01f);
    EXPECT_EQ(eventLog, "");
    Scene::Frame(0.01f);
    EXPECT_EQ(eventLog, "second,");
    owner->Destroy();
    player.Wait(1);
    EXPECT_EQ(eventLog, "second,");
}

TEST_F(TimerTest, RefreshLayoutWorksInTheNextFrame)
{
    owner->layout.kind = Layout::Row;
    owner->fitsWidth = true;
    owner->Add("child")->size = {70, 10};
    UI::RefreshLayout(owner);
    float width = 0;
    Scene::After(0, [&] { width = owner->Area().Size().x; });
    EXPECT_NE(owner->Area().Size().x, 70);
    Scene::Frame(0.01f);
    EXPECT_EQ(width, 70);

    UI::RefreshLayout(owner);
    owner->DestroyNow();
    Scene::Frame(0.01f);
}

} // namespace game
