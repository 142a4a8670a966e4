#include "framework/core/Fsm.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

static std::string said;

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
        said += "first enters with " + std::to_string(args.number) + ",";
        ++entered;
    }
    void OnUpdate() override { said += "first updates,"; }
    void OnLeave() override { said += "first leaves,"; }
    void OnDestroy() override { said += "first ends,"; }
};

struct Second : FsmState<Machine>
{
    void OnEnter() override { said += "second enters,"; }
    void OnLeave() override { said += "second leaves,"; }
    void OnDestroy() override { said += "second ends,"; }
};

// Resets the state machine from within its OnEnter.
struct Resetting : FsmState<Machine>
{
    std::string name = "a text that is too long to stand in the object itself";

    void OnEnter() override
    {
        CurrFsm->Destroy();
        CurrFsm->ChangeState<Second>();
        said += name;
    }
};

// Resets the state machine from within its OnLeave.
struct ResettingLater : FsmState<Machine>
{
    void OnLeave() override
    {
        said += "leaves,";
        CurrFsm->Destroy();
    }
};

struct FsmTest : testing::Test
{
    Player player;
    Machine machine;
    Fsm<Machine> fsm{machine};

    FsmTest() { said.clear(); }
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
        said,
        "first enters with 1,first updates,first leaves,second enters,second leaves,first enters with 0,");
    EXPECT_EQ(fsm.GetState<First>()->entered, 2);
    EXPECT_EQ(fsm.GetState<Resetting>(), nullptr);
}

TEST_F(FsmTest, DestroyDeletesStatesAndData)
{
    fsm.ChangeState<First>();
    fsm.ChangeState<Second>();
    fsm.SetData("stage", 5);
    EXPECT_EQ(fsm.GetData<int>("stage"), 5);
    said.clear();
    fsm.Destroy();
    EXPECT_EQ(said, "second leaves,first ends,second ends,");
    EXPECT_EQ(fsm.GetCurrState(), typeid(void));
    EXPECT_EQ(fsm.GetState<First>(), nullptr);
    EXPECT_EQ(fsm.GetData<int>("stage"), 0);
    EXPECT_EQ(fsm.GetPrevStateType(), typeid(First));
}

TEST_F(FsmTest, OnEnterMayDestroyTheMachine)
{
    fsm.ChangeState<Resetting>();
    EXPECT_EQ(said, "second enters,a text that is too long to stand in the object itself");
    EXPECT_EQ(fsm.GetCurrState(), typeid(Second));
}

TEST_F(FsmTest, OnLeaveMayDestroyTheMachine)
{
    fsm.ChangeState<First>();
    fsm.ChangeState<ResettingLater>();
    said.clear();
    fsm.ChangeState<First>();
    player.Wait(0.1f);
    fsm.Update();
    EXPECT_EQ(said, "leaves,first ends,first enters with 0,first updates,");
}

} // namespace game
