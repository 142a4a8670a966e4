#include "framework/core/Singleton.h"
#include "framework/core/MonoSingleton.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

struct Bank : Singleton<Bank>
{
    static inline int failures = 0;
    int coins = 0;

    Bank()
    {
        if (failures > 0)
            throw std::runtime_error("closed " + std::to_string(failures--));
    }
    void Initialize() override { coins = 100; }
};

struct Shop : Singleton<Shop>
{
    int coins = Bank::Instance().coins;
};

struct Stage : MonoSingleton<Stage>
{
    int level = 1;
};

struct SingletonTest : testing::Test
{
    Player player;
};

TEST_F(SingletonTest, IsCreatedOnceWithoutInitialize)
{
    Shop::Instance().coins = 7;
    EXPECT_EQ(Shop::Instance().coins, 7);
    EXPECT_EQ(Bank::Instance().coins, 0);
    Player next;
    EXPECT_EQ(Shop::Instance().coins, 0);
}

TEST_F(SingletonTest, ConstructorIsRetriedAfterAnException)
{
    Bank::failures = 1;
    EXPECT_THROW(Shop::Instance(), std::runtime_error);
    EXPECT_EQ(Shop::Instance().coins, 0);
}

TEST_F(SingletonTest, MonoSingletonFindsOrCreatesTheComponent)
{
    Ref<Stage> made = Stage::Instance();
    EXPECT_EQ(made->node.name, "Stage");
    made->level = 5;
    made->node.Hide();
    EXPECT_EQ(Stage::Instance(), made);
    made->node.Destroy();
    EXPECT_EQ(Stage::Instance()->level, 1);

    Player next;
    Ref<Stage> brought = Scene::Root().Add("Board")->Add<Stage>();
    EXPECT_EQ(Stage::Instance(), brought);
}

TEST_F(SingletonTest, SecondMonoSingletonDestroysItsNode)
{
    Ref<Stage> first = Stage::Instance();
    Scene::Root().Add("other")->Add<Stage>();
    EXPECT_FALSE(Scene::Root().FindChild("other"));
    player.Wait(0.1f);
    EXPECT_EQ(Stage::Instance(), first);
    EXPECT_EQ(Scene::Root().Children().size(), 1);
}

} // namespace game
