#include "framework/pools/PoolKit.h"
#include "engine/tree/Component.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

struct PoolKitTest : testing::Test
{
    Player player;
    Ref<Node> spark = Scene::Root().Add("spark");
    Ref<Node> board = Scene::Root().Add("board");
    PoolKit pools;

    PoolKitTest()
    {
        spark->position = {30, 40};
        spark->Hide();
        board->position = {100, 0};
        board->scale = 2;
    }

    int Idle() const { return int(Scene::Root().Child("Sparks [Pool]")->Children().size()); }
};

TEST_F(PoolKitTest, SpawnsAtThePositionOfThePrefab)
{
    pools.CreateGameObjectPool("Sparks", spark, 2, true);
    EXPECT_EQ(Idle(), 2);
    Ref<Node> first = pools.SpawnGameObject("Sparks", board);
    EXPECT_TRUE(first->Visible());
    EXPECT_EQ(first->Parent(), board);
    EXPECT_EQ(first->WorldPosition(), spark->WorldPosition());
    EXPECT_EQ(first->scale, 1);

    Ref<Node> second = pools.SpawnGameObject("Sparks", board, false);
    EXPECT_EQ(second->position, spark->position);
    EXPECT_EQ(Idle(), 0);
    EXPECT_EQ(pools.SpawnGameObject("Sparks")->Parent(), Ref<Node>(Scene::Root()));
}

TEST_F(PoolKitTest, RecycledCopiesAreLikeNewOnes)
{
    board->rotation = 90;
    board->mirrored = true;
    pools.CreateGameObjectPool("Sparks", spark, 1);
    for (int i = 0; i < 3; ++i)
    {
        Ref<Node> copy = pools.SpawnGameObject("Sparks", board, false);
        EXPECT_EQ(copy->position, spark->position) << i;
        EXPECT_EQ(copy->rotation, 0) << i;
        EXPECT_EQ(copy->alpha, 1) << i;
        EXPECT_FALSE(copy->mirrored) << i;
        copy->alpha = 0; // has faded away
        pools.RecycleGameObject("Sparks", copy);
    }
}

TEST_F(PoolKitTest, CallbacksMayReplaceThemselves)
{
    pools.CreateGameObjectPool("Sparks", spark);
    std::string calls;
    pools.OnSpawnGameObject("Sparks", [&, name = std::string("spawned,")](Ref<Node>) {
        pools.OnSpawnGameObject("Sparks", {});
        calls += name;
    });
    pools.OnRecycleGameObject("Sparks", [&, name = std::string("recycled,")](Ref<Node>) {
        pools.OnRecycleGameObject("Sparks", {});
        calls += name;
    });
    for (int i = 0; i < 2; ++i)
        pools.RecycleGameObject("Sparks", pools.SpawnGameObject("Sparks"));
    EXPECT_EQ(calls, "spawned,recycled,");
}

TEST_F(PoolKitTest, KeepsIdleCopiesUpToItsCapacity)
{
    pools.CreateGameObjectPool("Sparks", spark, 2);
    int recycled = 0;
    pools.OnRecycleGameObject("Sparks", [&](Ref<Node>) { ++recycled; });
    std::vector<Ref<Node>> sparks;
    for (int i = 0; i < 4; ++i)
        sparks.push_back(pools.SpawnGameObject("Sparks"));
    EXPECT_TRUE(pools.RecycleGameObject("Sparks", sparks[0]));
    EXPECT_FALSE(pools.RecycleGameObject("Sparks", sparks[0]));
    EXPECT_FALSE(sparks[0]->Visible());
    pools.RecycleAllGameObject("Sparks");
    player.Wait(0.1f);
    EXPECT_EQ(recycled, 2);
    EXPECT_EQ(Idle(), 2);
    EXPECT_TRUE(sparks[1]);
    EXPECT_FALSE(sparks[2]);
    EXPECT_FALSE(pools.RecycleGameObject("Sparks", sparks[2]));
    EXPECT_FALSE(pools.RecycleGameObject("Sparks", sparks[0]));
    EXPECT_TRUE(sparks[0]);

    sparks[0]->DestroyNow();
    sparks[1]->Destroy(); // deleted only at the end of the frame
    EXPECT_FALSE(pools.SpawnGameObject("Sparks").IsNullOrDestroyed());
}

TEST_F(PoolKitTest, DestroyingAPoolKeepsCopiesInUse)
{
    pools.CreateGameObjectPool("Sparks", spark, 2, true);
    Ref<Node> inUse = pools.SpawnGameObject("Sparks");
    pools.DestroyGameObjectPool("Sparks");
    player.Wait(0.1f);
    EXPECT_TRUE(inUse);
    EXPECT_FALSE(Scene::Root().FindChild("Sparks [Pool]"));
}

TEST_F(PoolKitTest, UnknownPoolNamesAreLogged)
{
    GameObjectPool* pool = pools.CreateGameObjectPool("Sparks", spark);
    EXPECT_NE(pool, nullptr);
    EXPECT_EQ(pools.CreateGameObjectPool("Sparks", board), nullptr);
    EXPECT_EQ(pools.CreateGameObjectPool("", spark), nullptr);
    EXPECT_EQ(pools.CreateGameObjectPool("Stars", nullptr), nullptr);
    EXPECT_EQ(pools.SpawnGameObject("Stars"), nullptr);
    EXPECT_FALSE(pools.RecycleGameObject("Stars", spark));
    EXPECT_EQ(player.Errors(),
              (std::vector<std::string>{"已存在对象池: Sparks", "poolName is null", "poolName is null",
                                        "不存在对象池: Stars", "不存在对象池: Stars"}));
    player.Wait(0.1f);
    EXPECT_FALSE(spark);
}

// A screen that owns pools and destroys them with itself, as in the game.
struct Screen : Component
{
    std::unique_ptr<GameObjectPool> sparks = GameObjectPool::CreatePool("Sparks", Child("spark"), 1, true);

    void OnDestroy() override { sparks->RecycleAll(); }
};

TEST_F(PoolKitTest, PoolIsDestroyedWithItsOwner)
{
    spark->Reparent(board);
    Ref<Screen> screen = board->Add<Screen>();
    Ref<Node> first = screen->sparks->Spawn(board);
    Ref<Node> second = screen->sparks->Spawn();
    board->Destroy();
    player.Wait(0.1f);
    EXPECT_FALSE(first || second);
    EXPECT_FALSE(Scene::Root().FindChild("Sparks [Pool]"));
}

} // namespace game
