/*
 * Checks the lifetime of services, objects that The<T>() creates on first use and that go with the
 * scene. Bank, Purse and Customer write to eventLog, so one string shows the order: the node's
 * component first, then Purse, then the Bank it uses. The other tests cover threads and work
 * posted late.
 */
#include "engine/tree/Service.h"
#include "EngineTest.h"
#include "engine/tasks/Threads.h"
#include "engine/tasks/WorkQueue.h"
#include <thread>

namespace engine
{

struct Bank : Service
{
    Bank() { eventLog += "bank,"; }
    ~Bank() override { eventLog += "no bank,"; }
    int coins = 0;
};

struct Purse : Service
{
    Purse() { The<Bank>().coins = 5, eventLog += "purse,"; }
    // The Bank must still have its 5 coins here, and the work posted from here must not run in the
    // next scene.
    ~Purse() override
    {
        eventLog += "no purse " + std::to_string(The<Bank>().coins) + ",";
        PostToMain([] { eventLog += "too late"; });
        Scene::After(0.05f, [] { eventLog += "too late"; });
    }
};

struct Customer : Component
{
    void OnDestroy() override { eventLog += "bye " + std::to_string(The<Bank>().coins) + ","; }
};

using ServiceTest = EngineTest;

TEST_F(ServiceTest, SceneEndDeletesServicesAfterNodes)
{
    Make<Customer>();
    The<Purse>();
    The<Purse>();
    EXPECT_EQ(eventLog, "bank,purse,");
    eventLog.clear();
    Player next;
    // Longer than the 0.05 s of the timer, so a leftover one would show in the log.
    next.Wait(0.1f);
    EXPECT_EQ(eventLog, "bye 5,no purse 5,no bank,");
    EXPECT_EQ(The<Bank>().coins, 0);
}

struct Clerk
{
    ~Clerk()
    {
        // Waits for a thread that creates another service. A lock held during the deletion would
        // block both forever.
        std::thread([] { The<Bank>(); }).join();
    }
};

TEST_F(ServiceTest, ServiceCanWaitForAThreadThatUsesAnother)
{
    The<Clerk>();
    Scene::End();
    EXPECT_EQ(eventLog, "bank,no bank,");
}

TEST_F(ServiceTest, WorkQueueFinishesItsWorkAtTheEnd)
{
    bool isDone = false;
    {
        WorkQueue queue("test");
        // The inner work may be posted while the queue's destructor is already waiting, and must
        // run too.
        queue.Post([&] { queue.Post([&] { isDone = true; }); });
    }
    EXPECT_TRUE(isDone);
}

struct Ledger
{
    static inline std::atomic<int> made = 0;
    // The pause makes it likely that all eight threads arrive before the first instance is
    // complete.
    Ledger() { std::this_thread::sleep_for(std::chrono::milliseconds(5)), ++made; }
};

TEST_F(ServiceTest, ConcurrentFirstUseCreatesOneInstance)
{
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i)
        threads.emplace_back([] { The<Ledger>(); });
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(Ledger::made, 1);
}

} // namespace engine
