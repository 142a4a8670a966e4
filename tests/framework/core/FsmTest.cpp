#include "framework/core/Fsm.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

static std::string eventLog;

struct Machine
{
};

struct First : FsmState<Machine>
{
    struct Args
    {
        int number = 0;
    } args;

    int entered = 0;

    void OnEnter() override
    {
        eventLog += "first enters with " + std::to_string(args.number) + ",";
        ++entered;
    }
    void OnUpdate() override { eventLog += "first updates,"; }
    void OnLeave() override { eventLog += "first leaves,"; }
    void OnDestroy() override { eventLog += "first ends,"; }
};

struct Second : FsmState<Machine>
{
    void OnEnter() override { eventLog += "second enters,"; }
    void OnLeave() override { eventLog += "second leaves,"; }
    void OnDestroy() override { eventLog += "second ends,"; }
};

// Resets the state machine from within its OnEnter.
struct Resetting : FsmState<Machine>
{
    std::string name = "a text that is too long to stand in the object itself";

    void OnEnter() override
    {
        CurrFsm->Destroy();
        CurrFsm->ChangeState<Second>();
        eventLog += name;
    }
};

// Resets the state machine from within its OnLeave.
struct ResettingLater : FsmState<Machine>
{
    void OnLeave() override
    {
        eventLog += "leaves,";
        CurrFsm->Destroy();
    }
};

// Enters another state from within its OnLeave.
struct Detour : FsmState<Machine>
{
    void OnLeave() override { CurrFsm->ChangeState<Second>(); }
};

struct FsmTest : testing::Test
{
    Player player;
    Machine machine;
    Fsm<Machine> fsm{machine};

    FsmTest() { eventLog.clear(); }
};

TEST_F(FsmTest, EntersLeavesAndReusesStates)
{
    fsm.Update();
    fsm.ChangeState<First>({.number = 1});
    EXPECT_EQ(fsm.GetPrevStateType(), typeid(void));
    fsm.Update();
    fsm.ChangeState<Second>();
    EXPECT_EQ(fsm.GetPrevStateType(), typeid(First));
    fsm.ChangeState<Second>();
    EXPECT_EQ(fsm.GetPrevStateType(), typeid(Second));
    fsm.ChangeState<First>();
    EXPECT_EQ(
        eventLog,
        "first enters with 1,first updates,first leaves,second enters,second leaves,first enters with 0,");
    EXPECT_EQ(fsm.GetState<First>()->entered, 2);
    EXPECT_EQ(fsm.GetState<Resetting>(), nullptr);
}

TEST_F(FsmTest, LeaveAllowsTheSameStateAgainAndKeepsTheData)
{
    fsm.ChangeState<First>();
    fsm.SetData("stage", 5);
    fsm.SetData("mode", "easy");
    char buffer[] = "Lily";
    fsm.SetData("player", buffer);
    buffer[0] = 'B';
    fsm.Leave();
    fsm.ChangeState<First>();
    EXPECT_EQ(eventLog, "first enters with 0,first leaves,first enters with 0,");
    EXPECT_EQ(fsm.GetData<int>("stage"), 5);
    EXPECT_EQ(fsm.GetData<std::string>("mode"), "easy");
    EXPECT_EQ(fsm.GetData<std::string>("player"), "Lily");
}

TEST_F(FsmTest, DestroyDeletesStatesAndData)
{
    fsm.ChangeState<First>();
    fsm.ChangeState<Second>();
    fsm.SetData("stage", 5);
    EXPECT_EQ(fsm.GetData<int>("stage"), 5);
    eventLog.clear();
    fsm.Destroy();
    EXPECT_EQ(eventLog, "second leaves,first ends,second ends,");
    EXPECT_EQ(fsm.GetCurrState(), typeid(void));
    EXPECT_EQ(fsm.GetState<First>(), nullptr);
    EXPECT_EQ(fsm.GetData<int>("stage"), 0);
    EXPECT_EQ(fsm.GetPrevStateType(), typeid(First));
}

TEST_F(FsmTest, OnEnterMayDestroyTheMachine)
{
    fsm.ChangeState<Resetting>();
    EXPECT_EQ(eventLog, "second enters,a text that is too long to stand in the object itself");
    EXPECT_EQ(fsm.GetCurrState(), typeid(Second));
}

TEST_F(FsmTest, OnLeaveMayDestroyTheMachine)
{
    fsm.ChangeState<First>();
    fsm.ChangeState<ResettingLater>();
    eventLog.clear();
    fsm.ChangeState<First>();
    player.Wait(0.1f);
    fsm.Update();
    EXPECT_EQ(eventLog, "leaves,first ends,first enters with 0,first updates,");
}

TEST_F(FsmTest, StatesThatOnLeaveEntersAreLeftToo)
{
    fsm.ChangeState<Detour>();
    fsm.ChangeState<First>();
    EXPECT_EQ(eventLog, "second enters,second leaves,first enters with 0,");

    fsm.ChangeState<Detour>();
    eventLog.clear();
    fsm.Destroy();
    player.Wait(0.1f);
    fsm.Update();
    EXPECT_EQ(eventLog, "second enters,second leaves,second ends,first ends,");
    EXPECT_EQ(fsm.GetCurrState(), typeid(void));
}

} // namespace game
