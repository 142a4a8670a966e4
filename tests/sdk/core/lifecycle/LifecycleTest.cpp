/*
 * Checks which callbacks a page's controller gets, and in what order, while pages open and close
 * and the app loses focus or goes to the background. Each RecordingController appends its
 * callbacks to a shared event log, and TakeEvents() hands over what has gathered since the last
 * call. Tests drive this from two sides: the navigator opens and closes pages, and the device's
 * `focused` and `paused` values change the app state. Opening and closing act at once, whereas
 * changes of the device reach the pages through the debounced LifecycleManager, so the tests must
 * let the player run before they look.
 */
#include "Page.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "kit/TemporaryFolder.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/lifecycle/LifecycleManager.h"
#include <regex>

namespace sdk
{

// Records the lifecycle callbacks of its page.
class RecordingController : public LifecycleController
{
public:
    void Say(const std::string& what) { eventLog += node.name + " " + what + ", "; }
    // Empty by default, so it can be called without a check.
    std::function<void()> atForeground = [] {};

private:
    void OnInit(const LifecycleBinding& binding) override { Say("init" + binding.routePath.Path()); }
    // Logs before it calls the hook, so the event is in the log even if the hook throws or closes
    // the page.
    void OnAppForeground() override { Say("foreground"), atForeground(); }
    void OnResumed() override { Say("resumed"); }
    void OnPaused() override { Say("paused"); }
    void OnAppBackground() override { Say("background"); }
    void OnDispose() override { Say("disposed"); }
};

struct RecordedPage : Page
{
    Ref<RecordingController> controller = node.Add<RecordingController>();
    // Empty by default, like the controller's hook. Tests set them between Make() and NavigateTo()
    // to act in the middle of opening or closing.
    std::function<void()> atCreate = [] {}, atDestroy = [] {};
    void OnNavigationCreate() override { atCreate(); }
    void OnNavigationDestroy() override { atDestroy(); }
    void OnNavigationTransitionIn() override {}
    void OnNavigationTransitionOut() override {}
};

struct LifecycleTest : PageTest
{
    engine::Device& device = engine::ThisDevice();
    LifecycleManager& manager = LifecycleManager::Instance();
    LifecycleTest() { manager.Init(); }

    // Creates the page without opening it, so that a test can set its hooks first. Each call adds
    // a new node, even for a name already in use.
    static Ref<RecordedPage> Make(const std::string& name)
    {
        return engine::Scene::Root().Add(name)->Add<RecordedPage>();
    }
    Ref<RecordingController> Open(const std::string& name)
    {
        Ref<RecordedPage> page = Make(name);
        navigator.NavigateTo(page);
        return page->controller;
    }
};

TEST(LifecycleManagerTest, StartsWithTheStateOfTheDevice)
{
    engine::Player player;
    // The device is changed before the test asks for the manager, which therefore has to read the
    // state instead of assuming that the app is in front.
    engine::ThisDevice().focused.Set(false);
    engine::ThisDevice().paused.Set(true);
    EXPECT_FALSE(LifecycleManager::Instance().ObservableResumedStatus().Get());
    EXPECT_FALSE(LifecycleManager::Instance().ObservableForeground().Get());
}

TEST_F(LifecycleTest, PageIsResumedWhileOnTop)
{
    Open("home");
    // A page opened while the app is active gets all three callbacks within NavigateTo(), without
    // a frame.
    EXPECT_EQ(TakeEvents(), "home init/home, home foreground, home resumed, ");
    player.Wait(0.2f);
    Open("shop");
    EXPECT_EQ(TakeEvents(), "shop init/shop, shop foreground, shop resumed, ");
    player.Wait(0.1f);
    // The covered page hears of it only once time has passed, and the same goes for its return to
    // the top below.
    EXPECT_EQ(TakeEvents(), "home paused, ");
    navigator.Back();
    EXPECT_EQ(TakeEvents(), "shop disposed, ");
    player.Wait(0.1f);
    EXPECT_EQ(TakeEvents(), "home resumed, ");
}

TEST_F(LifecycleTest, PageIsPausedInTheBackground)
{
    Open("home");
    player.Wait(0.2f);
    TakeEvents();
    // `focused` decides whether pages are resumed, `paused` whether they are in the foreground.
    // That is why the two steps back, further below, bring different callbacks.
    device.focused.Set(false);
    device.paused.Set(true);
    player.Wait(0.1f);
    EXPECT_EQ(TakeEvents(), "home paused, home background, ");
    Open("shop");
    player.Wait(0.1f);
    // A page opened in the background is initialized, but its foreground callback waits until the
    // app returns.
    EXPECT_EQ(TakeEvents(), "shop init/shop, ");
    device.paused.Set(false);
    player.Wait(0.1f);
    // Pages are notified from the newest to the oldest.
    EXPECT_EQ(TakeEvents(), "shop foreground, home foreground, ");
    device.focused.Set(true);
    player.Wait(0.1f);
    // Home stays paused, because shop covers it.
    EXPECT_EQ(TakeEvents(), "shop resumed, ");
}

TEST_F(LifecycleTest, NotificationsAreDebounced)
{
    player.Wait(0.1f);
    int snapshots = 0;
    // Connecting calls the observer at once, which is the first of the two calls.
    manager.ObservableLifecycle().Connect(&manager, [&] { ++snapshots; });
    device.focused.Set(false);
    // Shorter than the debounce time, so losing and regaining the focus arrive as a single
    // notification.
    player.Wait(0.03f);
    device.focused.Set(true);
    player.Wait(0.2f);
    EXPECT_EQ(snapshots, 2); // the current value and one change
}

TEST_F(LifecycleTest, ClosedPageGetsNoCallbacks)
{
    Ref<RecordingController> first = Open("home");
    navigator.Back();
    // A second page of the same name on its own node. The single "home paused" below therefore
    // comes from this one, and the closed first page stays silent.
    Open("home");
    EXPECT_EQ(TakeEvents(), "home init/home, home foreground, home resumed, home disposed, "
                            "home init/home, home foreground, home resumed, ");
    device.focused.Set(false);
    player.Wait(0.2f);
    EXPECT_EQ(TakeEvents(), "home paused, ");
    // The page was already disposed by Back(), so destroying its node must not dispose it a second
    // time.
    first->node.Destroy();
    player.Wait(0.1f);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(LifecycleTest, ClosedPageCanOpenAgain)
{
    Ref<RecordedPage> home = Make("home");
    // Subscriptions last for one opening, so this one is added at each creation. If it outlived
    // the closing, the second round would log "released" twice.
    home->atCreate = [home] {
        home->controller->AddSubscription([home] { home->controller->Say("released"); });
    };
    for (int time : {1, 2})
    {
        navigator.NavigateTo(home);
        EXPECT_EQ(TakeEvents(), "home init/home, home foreground, home resumed, ") << time;
        navigator.Back();
        EXPECT_EQ(TakeEvents(), "home disposed, home released, ") << time;
    }
}

TEST_F(LifecycleTest, PageCanCloseWhileItIsCreated)
{
    Open("home");
    TakeEvents();
    Ref<RecordedPage> shop = Make("shop");
    // Closes the page from within NavigateTo(), before its controller is initialized. The
    // controller is still disposed, and the result 5 is there as soon as NavigateTo() returns.
    shop->atCreate = [this] { navigator.Back(5); };
    auto result = navigator.NavigateTo(shop);
    EXPECT_EQ(std::any_cast<int>(*result.Result()), 5);
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath("home"));
    EXPECT_EQ(TakeEvents(), "shop disposed, ");
}

TEST_F(LifecycleTest, PageClosesIfItsControllerThrows)
{
    Open("home");
    TakeEvents();
    Ref<RecordedPage> shop = Make("shop");
    // While a page opens, an exception from its controller goes to the caller of NavigateTo(), and
    // the page is closed again.
    shop->controller->atForeground = [] { throw std::runtime_error("no connection"); };
    EXPECT_THROW(navigator.NavigateTo(shop), std::runtime_error);
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath("home"));
    EXPECT_EQ(TakeEvents(), "shop init/shop, shop foreground, shop disposed, ");
}

TEST_F(LifecycleTest, PageIsResumedDespiteErrors)
{
    device.paused.Set(true);
    player.Wait(0.1f);
    // In the background opening doesn't call this hook. It throws later, when the manager notifies
    // the page, so the error goes to the player's list and the page is still resumed.
    Open("home")->atForeground = [] { throw std::runtime_error("no connection"); };
    player.Wait(0.1f);
    TakeEvents();
    device.paused.Set(false);
    player.Wait(0.2f);
    EXPECT_EQ(TakeEvents(), "home foreground, home resumed, ");
    EXPECT_EQ(player.Errors().size(), 1u);
}

TEST_F(LifecycleTest, PageClosesDespiteErrors)
{
    auto fail = [] { throw std::runtime_error("no connection"); };
    Open("home");
    Ref<RecordedPage> shop = Make("shop");
    shop->atDestroy = fail;
    auto result = navigator.NavigateTo(shop);
    // A null subscription is accepted and does nothing. The two errors counted below come from
    // `atDestroy` and from the next subscription, and neither keeps the last one from running.
    shop->controller->AddSubscription(nullptr);
    shop->controller->AddSubscription(fail);
    shop->controller->AddSubscription([shop] { shop->controller->Say("released"); });
    TakeEvents();
    navigator.Back();
    EXPECT_TRUE(result.Done());
    EXPECT_EQ(TakeEvents(), "shop disposed, shop released, ");
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath("home"));
    EXPECT_EQ(player.Errors().size(), 2u);
}

// Of each two observers that remove each other, only the first is called.
TEST_F(LifecycleTest, RemovedObserverIsNotCalled)
{
    auto addTwo = [this](const char* oneName, const char* otherName) {
        Ref<RecordingController> one = Make(oneName)->controller, other = Make(otherName)->controller;
        one->atForeground = [=, this] { manager.RemoveLifecycleObserver(other); };
        other->atForeground = [=, this] { manager.RemoveLifecycleObserver(one); };
        manager.AddLifecycleObserver(one);
        manager.AddLifecycleObserver(other);
    };
    // In the background adding an observer doesn't call its foreground hook yet, so no one is
    // removed too early.
    device.paused.Set(true);
    addTwo("a", "b");
    player.Wait(0.1f); // notifies them once, so that they aren't new any more
    addTwo("c", "d");
    device.paused.Set(false);
    player.Wait(0.1f);
    // Known observers are called from the newest, so b comes first and removes a. New ones are
    // called in the order they were added, so c removes d.
    EXPECT_EQ(TakeEvents(), "b foreground, c foreground, ");
}

TEST_F(LifecycleTest, NewPageChecksAgainWhetherItIsOnTop)
{
    Open("home");
    // Home is 0.06 seconds old when the events are read, so its pause comes from its own second
    // check and not from the manager's notification.
    player.Wait(0.03f);
    Open("shop");
    TakeEvents();
    player.Wait(0.03f); // less than the manager's debounce time
    EXPECT_EQ(TakeEvents(), "home paused, ");
}

TEST_F(LifecycleTest, ClosedPageIsNotResumedAgain)
{
    device.paused.Set(true);
    player.Wait(0.1f);
    device.paused.Set(false);
    // The return to the foreground is still held back by the debounce, so both pages open as if in
    // the background. When it is delivered, it must reach just the open page.
    player.Wait(0.03f);
    Ref<RecordingController> closed = Open("home");
    navigator.Back();
    Open("home");
    player.Wait(0.2f);
    EXPECT_FALSE(closed->CurrentLifecycleInfo().IsResumed());
    EXPECT_EQ(TakeEvents(), "home init/home, home disposed, home init/home, home foreground, home resumed, ");
}

TEST_F(LifecycleTest, PageMayCloseInItsCallback)
{
    device.paused.Set(true);
    player.Wait(0.1f);
    Open("home");
    // Shop is newer and called first, so it closes while the manager is still going through its
    // observers. Home must get its turn all the same, and is resumed because it is now on top.
    Open("shop")->atForeground = [this] { navigator.Back(); };
    player.Wait(0.1f);
    TakeEvents();
    device.paused.Set(false);
    player.Wait(0.2f);
    EXPECT_EQ(TakeEvents(), "shop foreground, shop disposed, home foreground, home resumed, ");
}

TEST_F(LifecycleTest, DestroyingTheNodeDisposesThePage)
{
    Ref<RecordingController> home = Open("home");
    home->AddSubscription([home] { home->Say("released"); });
    TakeEvents();
    // The page ends without the navigator's Back(), yet is disposed once and its subscriptions are
    // released.
    home->node.Destroy();
    player.Wait(0.2f);
    EXPECT_EQ(TakeEvents(), "home disposed, home released, ");
}

TEST_F(LifecycleTest, SubscriptionOfAClosedPageEndsAtOnce)
{
    Ref<RecordingController> home = Open("home");
    navigator.Back();
    TakeEvents();
    // There is no later disposal that could release it, so it is released right away.
    home->AddSubscription([home] { home->Say("released"); });
    EXPECT_EQ(TakeEvents(), "home released, ");
}

TEST_F(LifecycleTest, ControllerWithoutAPageIsNeverOnTop)
{
    // This controller's node has no page, so it has no route that could be on top.
    Ref<RecordingController> ads = engine::Scene::Root().Add("ads")->Add<RecordingController>();
    EXPECT_FALSE(ads->CheckIsTopRoute());
    Ref<RecordingController> home = Open("home");
    EXPECT_TRUE(home->CheckIsTopRoute());
    EXPECT_EQ(ToText(home->CurrentLifecycleInfo()),
              "LifecycleInfo{snapshot: (foreground: True, resumed: True, route: /), topRoute: True}");
    navigator.Back();
    EXPECT_FALSE(home->CheckIsTopRoute());
}

TEST_F(LifecycleTest, LogsAppStateEvents)
{
    engine::TemporaryFolder folder;
    // Sends the analytics log to the temporary folder. This has to come before Initialize().
    device.dataFolder = folder.path;
    ConsentManager::Instance().RefreshConsents();
    KivoAnalytics::Instance().Initialize();
    device.paused.Set(true);
    // Setting the same value again is no change and logs nothing, so the file has one line with
    // "false".
    device.paused.Set(true);
    EXPECT_TRUE(manager.ObservableQuitting().Get());
    device.paused.Set(false);
    EXPECT_FALSE(manager.ObservableQuitting().Get());
    device.quitting();
    device.dataFolder.clear();
    std::string events = engine::Files::Read(folder.path + "/logs/analytics.log").value_or("");
    // The whole text must match, and "." doesn't match a line break, so there are exactly three
    // lines: background, foreground and quit.
    EXPECT_TRUE(std::regex_match(
        events,
        std::regex(
            R"(\d{8}T\d{6} \[EVENT\] <FMK---> kivosdk_state \{"item_category":"lifecycle","foreground":"false"\}
.*"foreground":"true"\}
.*"item_category":"quit","mem_allocated_mb":\d+,.*
)"))) << events;
}

} // namespace sdk
