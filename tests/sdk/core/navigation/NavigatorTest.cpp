#include "Page.h"

namespace sdk
{

class BrokenPage : public Page
{
    void OnNavigationCreate() override { throw std::runtime_error("no such template"); }
};

class HastyPage : public Page
{
    void OnNavigationCreate() override { node.Destroy(); }
};

// Destroys the page from which it was opened when it is closed.
class Dialog : public Page
{
public:
    Ref<Page> host;

private:
    void OnNavigationDestroy() override { host->node.DestroyNow(); }
};

// Destroys itself once it is uncovered.
class Wizard : public Page
{
    void OnNavigationTransitionIn() override { node.Destroy(); }
};

struct NavigatorTest : PageTest
{
    void SayRoutings()
    {
        navigator.ObservableRouting().Connect(&navigator, [](const Routing& routing) {
            eventLog += "(" + routing.previous.Name() + ">" + routing.current.Name() + ") ";
        });
        TakeEvents();
    }

    // Opens the pages and clears the record of calls.
    void OpenAll(const std::vector<std::string>& names)
    {
        for (const std::string& name : names)
            Open(name);
        TakeEvents();
    }
};

TEST_F(NavigatorTest, CallsPagesAndObserversInOrder)
{
    SayRoutings();
    Open("home");
    EXPECT_EQ(TakeEvents(), "home+ (>home) ");
    Open("shop");
    EXPECT_EQ(TakeEvents(), "home out shop+ (home>shop) ");
    navigator.Back();
    EXPECT_EQ(TakeEvents(), "shop- home in (shop>home) ");
    navigator.Back();
    EXPECT_EQ(TakeEvents(), "home- (>) ");
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath::Invalid());
    EXPECT_THROW(navigator.Back(), std::logic_error);
}

TEST_F(NavigatorTest, NavigateToReturnsThePageResult)
{
    auto number = navigator.NavigateTo(Make("number"));
    auto again = navigator.NavigateTo(Make("number"));
    EXPECT_EQ(TakeEvents(), "number+ ");
    EXPECT_FALSE(number.Result());
    navigator.Back(5);
    EXPECT_EQ(std::any_cast<int>(*number.Result()), 5);
    EXPECT_EQ(std::any_cast<int>(*again.Result()), 5);
}

TEST_F(NavigatorTest, ReplaceDoesNotUncoverThePageBelow)
{
    OpenAll({"home", "shop"});
    SayRoutings();
    navigator.Replace(Make("coins"), {{"amount", 5}}, true);
    EXPECT_EQ(TakeEvents(), "shop- coins+ (shop>coins) ");
    EXPECT_EQ(std::any_cast<int>(navigator.CurrentRouting().args.at("amount")), 5);
    EXPECT_EQ(navigator.CurrentRouting().isDialog, true);
}

TEST_F(NavigatorTest, BackToClosesAllPagesAbove)
{
    OpenAll({"home", "shop", "coins"});
    SayRoutings();
    navigator.BackTo(RoutePath("home"));
    EXPECT_EQ(TakeEvents(), "coins- (coins>shop) shop- (shop>home) home in ");
    navigator.BackTo(RoutePath("nowhere"));
    EXPECT_EQ(TakeEvents(), "home- (>) ");
}

TEST_F(NavigatorTest, CreatesRegisteredPages)
{
    RoutePath shop("shop");
    EXPECT_THROW(navigator.NavigateTo(shop), std::invalid_argument);
    navigator.RegisterRoute(shop, [] { return Make("shop"); });
    navigator.NavigateTo(shop);
    navigator.NavigateTo(shop);
    EXPECT_EQ(TakeEvents(), "shop+ ");
    EXPECT_EQ(engine::Scene::Root().FindAll("shop").size(), 1);
    navigator.UnregisterRoute(shop);
    EXPECT_THROW(navigator.Replace(shop), std::invalid_argument);
    EXPECT_EQ(navigator.CurrentRoutePath(), shop);
}

// As at the start of a game: its screen opens over the main bar, which is then destroyed.
TEST_F(NavigatorTest, DestroyedPageIsRemoved)
{
    Open("home");
    Ref<Page> bar = Make("bar");
    auto result = navigator.NavigateTo(bar);
    Open("game");
    bar->node.Destroy();
    player.Wait(0.1f);
    TakeEvents();
    navigator.Back();
    EXPECT_EQ(TakeEvents(), "game- home in ");
    EXPECT_FALSE(result.Result()->has_value());
    Open("bar");
    EXPECT_EQ(TakeEvents(), "home out bar+ ");
}

TEST_F(NavigatorTest, DestroyedTopPageCountsAsClosed)
{
    Open("home");
    Open("bar")->node.Destroy();
    player.Wait(0.1f);
    SayRoutings();
    Open("bar");
    EXPECT_EQ(TakeEvents(), "home in (bar>home) home out bar+ (home>bar) ");
}

TEST_F(NavigatorTest, BackClosesOnlyTheDestroyedTopPage)
{
    Open("home");
    Ref<Page> shop = Make("shop");
    auto result = navigator.NavigateTo(shop);
    shop->node.DestroyNow();
    TakeEvents();
    navigator.Back(5);
    EXPECT_EQ(TakeEvents(), "home in ");
    EXPECT_EQ(std::any_cast<int>(*result.Result()), 5);
}

TEST_F(NavigatorTest, TwoPagesCanCloseInOneFrame)
{
    Open("home");
    Ref<Page> shop = Open("shop");
    Open("coins");
    shop->node.Destroy();
    navigator.Back();
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath("home"));
}

TEST_F(NavigatorTest, ClosingAPageCanDestroyTheOneBelow)
{
    Open("home");
    Ref<Page> shop = Open("shop");
    Ref<Dialog> dialog = engine::Scene::Root().Add("dialog")->Add<Dialog>();
    dialog->host = shop;
    navigator.NavigateTo(dialog);
    TakeEvents();
    navigator.Back();
    EXPECT_EQ(TakeEvents(), "home in ");
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath("home"));
}

TEST_F(NavigatorTest, PageCanDestroyItselfWhenItIsUncovered)
{
    Ref<Page> home = Open("home");
    navigator.NavigateTo(engine::Scene::Root().Add("wizard")->Add<Wizard>());
    Open("dialog")->node.Destroy();
    navigator.BringToTop(home);
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath("home"));
}

TEST_F(NavigatorTest, PageThatThrowsOnCreateIsNotOpen)
{
    OpenAll({"home"});
    Ref<BrokenPage> broken = engine::Scene::Root().Add("broken")->Add<BrokenPage>();
    EXPECT_THROW(navigator.NavigateTo(broken), std::runtime_error);
    EXPECT_EQ(TakeEvents(), "home out broken- home in ");
    EXPECT_EQ(navigator.CurrentRoutePath(), RoutePath("home"));
    navigator.Back();
    EXPECT_EQ(TakeEvents(), "home- ");
}

TEST_F(NavigatorTest, PageCanDestroyItselfOnCreate)
{
    Open("home");
    SayRoutings();
    auto result = navigator.NavigateTo(engine::Scene::Root().Add("hasty")->Add<HastyPage>());
    EXPECT_EQ(TakeEvents(), "home out hasty- home in (hasty>home) ");
    EXPECT_TRUE(result.Done());
}

TEST_F(NavigatorTest, BringToTopMovesAnOpenPage)
{
    Ref<Page> home = Open("home");
    Ref<Page> shop = Open("shop");
    Open("coins");
    SayRoutings();
    navigator.BringToTop(home);
    navigator.BringToTop(home);
    EXPECT_EQ(TakeEvents(), "coins out home in (coins>home) ");
    navigator.Back();
    EXPECT_EQ(TakeEvents(), "home- coins in (home>coins) ");
    navigator.BringToTop(home); // it is closed: no effect
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(NavigatorTest, RestartClosesAllPages)
{
    Open("home");
    engine::Player next;
    EXPECT_FALSE(Navigator::Instance().CurrentRouting().IsValid());
    EXPECT_THROW(Navigator::Instance().Back(), std::logic_error);
}

} // namespace sdk
