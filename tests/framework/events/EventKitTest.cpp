#include "framework/events/EventKit.h"
#include "engine/tree/Service.h"
#include "kit/Player.h"
#include <gtest/gtest.h>
#include <thread>

namespace game
{

static std::string eventLog;

constexpr Event<> OnOpen{"OnOpen"};
constexpr Event<int> OnCoins{"OnCoins"};
constexpr Event<bool> OnCoinsAsBool{"OnCoins"};

struct Listener : Service
{
    explicit Listener(std::string name) : name(std::move(name)) {}

    std::string name;

    void Open() { eventLog += name + ","; }
    void Coins(int coins) { eventLog += name + std::to_string(coins) + ","; }
    void CoinsAsBool(bool) { eventLog += "wrong,"; }
};

struct EventKitTest : testing::Test
{
    Player player;
    EventKit kit;
    Listener a{"a"}, b{"b"};

    EventKitTest() { eventLog.clear(); }
};

TEST_F(EventKitTest, CallsInOrderOfRegistrationAndRemovesTheLatest)
{
    kit.DispatchEvent(OnCoins, 1);
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    kit.AddEvent(OnCoins, &b, &Listener::Coins);
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    kit.DispatchEvent(OnCoins, 2);
    EXPECT_EQ(eventLog, "a2,b2,a2,");

    eventLog.clear();
    kit.RemoveEvent(OnCoins, &a, &Listener::Coins);
    kit.RemoveEvent(OnCoins, &a, &Listener::Open);
    kit.DispatchEvent(OnCoins, 3);
    EXPECT_EQ(eventLog, "a3,b3,");

    eventLog.clear();
    kit.RemoveEventAll("OnCoins");
    kit.DispatchEvent(OnCoins, 4);
    EXPECT_EQ(eventLog, "");
}

TEST_F(EventKitTest, RejectsOtherArgumentTypes)
{
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    kit.AddEvent(OnCoinsAsBool, &b, &Listener::CoinsAsBool);
    kit.RemoveEvent(OnCoinsAsBool, &a, &Listener::CoinsAsBool);
    EXPECT_EQ(player.Errors(), std::vector<std::string>(2, "参数类型或者数量错误！！！"));
    EXPECT_THROW(kit.DispatchEvent(OnCoinsAsBool, true), std::invalid_argument);
    kit.DispatchEvent(OnCoins, 1);
    EXPECT_EQ(eventLog, "a1,");
}

TEST_F(EventKitTest, DestroyedListenersDontFixTheArgumentTypes)
{
    auto guest = std::make_unique<Listener>("guest");
    kit.AddEvent(OnCoinsAsBool, &*guest, &Listener::CoinsAsBool);
    guest.reset();
    kit.DispatchEvent(OnCoins, 1);
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    kit.DispatchEvent(OnCoins, 2);
    EXPECT_EQ(eventLog, "a2,");
}

TEST_F(EventKitTest, ConnectionStopsOneListener)
{
    Connection first = kit.AddEvent(OnCoins, &a, [](int) { eventLog += "never,"; });
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    first.Disconnect();
    kit.DispatchEvent(OnCoins, 1);
    EXPECT_EQ(eventLog, "a1,");
}

TEST_F(EventKitTest, RemoveEventTargetRemovesAllItsListeners)
{
    kit.AddEvent(OnOpen, &a, &Listener::Open);
    kit.AddEvent(OnOpen, &b, &Listener::Open);
    kit.AddEvent(OnOpen, &a, [] { eventLog += "lambda,"; });
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    kit.RemoveEvent(OnOpen, &a, &Listener::Open);
    kit.RemoveEventTarget(&a);
    kit.RemoveEventTarget(&a);
    kit.DispatchEvent(OnOpen);
    kit.DispatchEvent(OnCoins, 1);
    EXPECT_EQ(eventLog, "b,");
}

TEST_F(EventKitTest, DestroyedListenersAreNotCalled)
{
    auto guest = std::make_unique<Listener>("guest");
    kit.AddEvent(OnOpen, &a, [&] { guest.reset(); });
    kit.AddEvent(OnOpen, &*guest, &Listener::Open);
    kit.AddEvent(OnOpen, &b, &Listener::Open);
    kit.DispatchEvent(OnOpen);
    EXPECT_EQ(eventLog, "b,");

    Ref<Node> screen = Scene::Root().Add("screen");
    kit.AddEvent(OnCoins, screen, [] { eventLog += "never"; });
    screen->Destroy(); // deleted only at the end of the frame
    kit.DispatchEvent(OnCoins, 1);
    EXPECT_EQ(eventLog, "b,");
}

TEST_F(EventKitTest, ListenersAddedWhileDispatchingWaitForTheNextEvent)
{
    kit.AddEvent(OnOpen, &a, [&] {
        kit.RemoveEventTarget(&b);
        kit.AddEvent(OnOpen, &a, &Listener::Open);
    });
    kit.AddEvent(OnOpen, &b, &Listener::Open);
    kit.DispatchEvent(OnOpen);
    EXPECT_EQ(eventLog, "b,");
    kit.DispatchEvent(OnOpen);
    EXPECT_EQ(eventLog, "b,a,");
}

TEST_F(EventKitTest, UpdateDispatchesQueuedEvents)
{
    kit.DispatchEventLater(OnCoins, 1); // before any listener is added
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    kit.DispatchEventLater(OnCoins, 2);
    kit.AddEvent(OnCoins, &b, [&](int coins) {
        if (coins == 2)
            kit.DispatchEventLater(OnCoins, 3);
    });
    EXPECT_EQ(eventLog, "");
    kit.Update();
    EXPECT_EQ(eventLog, "a2,a3,");

    kit.DispatchEventLater(Event<int>{std::string("OnCoins") + ""}, 5); // the name is gone before the Update
    kit.Update();
    EXPECT_EQ(eventLog, "a2,a3,a5,");

    kit.DispatchEventLater(OnCoins, 4);
    kit.RemoveEventAll("OnCoins");
    kit.Update();
    EXPECT_EQ(eventLog, "a2,a3,a5,");
}

TEST_F(EventKitTest, ExceptionSkipsRemainingListeners)
{
    kit.AddEvent(OnCoins, &a, [](int coins) {
        if (coins == 1)
            throw std::runtime_error("no");
    });
    kit.AddEvent(OnCoins, &b, &Listener::Coins);
    EXPECT_THROW(kit.DispatchEvent(OnCoins, 1), std::runtime_error);

    kit.DispatchEventLater(OnCoins, 1);
    kit.DispatchEventLater(OnCoins, 2);
    kit.Update();
    EXPECT_EQ(eventLog, "b2,");
    EXPECT_EQ(player.Errors(), std::vector<std::string>{"no"});
}

TEST_F(EventKitTest, DispatchFromAnotherThreadWaits)
{
    kit.AddEvent(OnCoins, &a, &Listener::Coins);
    std::thread other;
    kit.AddEvent(OnOpen, &b, [&] {
        other = std::thread([&] { kit.DispatchEvent(OnCoins, 1); });
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        eventLog += "done,";
    });
    kit.DispatchEvent(OnOpen);
    other.join();
    EXPECT_EQ(eventLog, "done,a1,");
}

} // namespace game
