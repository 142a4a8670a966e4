#include "framework/pools/ClassObjectPool.h"
#include "kit/Player.h"
#include <gtest/gtest.h>
#include <thread>

namespace game
{

struct Fish : PooledObject
{
    int weight = 0;
};

struct Carp : Fish
{
};

TEST(ClassObjectPoolTest, RecycledObjectsAreNotReset)
{
    ClassObjectPool pool;
    int spawned = 0, recycled = 0;
    pool.OnSpawn([&](PooledObject&) { ++spawned; });
    pool.OnRecycle([&](PooledObject& object) { recycled += dynamic_cast<Fish&>(object).weight; });

    std::unique_ptr<Fish> fish = pool.Spawn<Fish>();
    fish->weight = 7;
    EXPECT_TRUE(pool.Recycle(std::move(fish)));
    EXPECT_EQ(pool.Spawn<Fish>()->weight, 7);
    EXPECT_EQ(pool.Spawn<Fish>()->weight, 0);
    EXPECT_EQ(spawned, 3);
    EXPECT_EQ(recycled, 7);
}

TEST(ClassObjectPoolTest, KeepsIdleObjectsUpToTheCapacityOfTheirClass)
{
    engine::Player player;
    ClassObjectPool pool(1);
    EXPECT_FALSE(pool.Recycle(std::make_unique<Carp>()));
    pool.Spawn<Carp>();
    pool.Spawn<Fish>();
    pool.SetCapacity<Carp>(2);
    EXPECT_TRUE(pool.Recycle(std::unique_ptr<Fish>(new Carp)));
    EXPECT_TRUE(pool.Recycle(std::make_unique<Carp>()));
    EXPECT_FALSE(pool.Recycle(std::make_unique<Carp>()));
    EXPECT_TRUE(pool.Recycle(std::make_unique<Fish>()));
    EXPECT_FALSE(pool.Recycle(std::make_unique<Fish>()));

    pool.DestroyClassObjectPool<Carp>();
    EXPECT_FALSE(pool.Recycle(std::make_unique<Carp>()));
    EXPECT_FALSE(pool.Recycle(nullptr));
    EXPECT_EQ(player.Errors().size(), 1u);
}

TEST(ClassObjectPoolTest, CallbacksMayReplaceThemselvesAndEmptyThePool)
{
    ClassObjectPool pool;
    std::string calls;
    pool.OnSpawn([&, name = std::string("spawned,")](PooledObject&) {
        pool.OnSpawn({});
        calls += name;
    });
    pool.OnRecycle([&, name = std::string("recycled,")](PooledObject&) {
        pool.OnRecycle({});
        pool.Destroy();
        calls += name;
    });
    EXPECT_TRUE(pool.Recycle(pool.Spawn<Fish>()));
    EXPECT_TRUE(pool.Recycle(pool.Spawn<Fish>()));
    EXPECT_EQ(calls, "spawned,recycled,");
}

TEST(ClassObjectPoolTest, IsThreadSafe)
{
    ClassObjectPool pool(3);
    auto work = [&] {
        for (int i = 0; i < 10000; ++i)
        {
            std::unique_ptr<Fish> fish = pool.Spawn<Fish>();
            ++fish->weight;
            pool.Recycle(std::move(fish));
        }
    };
    std::thread other(work);
    work();
    other.join();
    EXPECT_EQ(pool.Spawn<Fish>()->weight + pool.Spawn<Fish>()->weight, 20000);
}

} // namespace game
