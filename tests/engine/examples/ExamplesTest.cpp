/*
 * Plays the example screens and components in simulated time and compares the log `said` with the
 * expected order of callbacks. Listeners append to it, the player advances the time or taps, and
 * the test then compares the whole string, so a missing, doubled or misplaced callback fails.
 * Fixtures build on each other: the player comes first, and derived ones add tiles, a stage or
 * small logging screens. Opening a screen takes effect over time, which is why most checks follow
 * a wait.
 */
#include "CoinFlight.h"
#include "GamePlayer.h"
#include "SettingsPage.h"
#include "Stage.h"
#include "Tile.h"
#include "WinPopup.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Register.h"
#include "engine/core/Scene.h"
#include <filesystem>

namespace game
{

// Shared by all tests and written by lambdas without captures, so the fixture empties it before
// each test.
static std::string said;

struct ExamplesTest : testing::Test
{
    GamePlayer player;
    ExamplesTest() { said.clear(); }
};

TEST_F(ExamplesTest, EveryTemplateCanBeMade)
{
    // Relative to the working directory. A template's name is its path below this folder without
    // the extension.
    std::filesystem::path folder = "examples/templates";
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file())
            Scene::Root().AddTemplate(std::filesystem::relative(file, folder).replace_extension().string());
}

TEST_F(ExamplesTest, CoinsTellHowManyAreInTheAir)
{
    Ref<Node> bar = Scene::Root().Add("Bar");
    CoinsInFlight.Calls(bar, [](int coins) { said += ToText(coins) + ","; });
    App::UI.Open<CoinFlight>({.total = 250, .icon = bar, .then = [] { said += "done"; }});
    player.Wait(1);
    EXPECT_EQ(player.Read("txt_text"), "+250");
    player.Wait(2);
    // The coins land in quarters of 62.5, and halves are rounded up: 187.5 gives 188 and 62.5
    // gives 63. The callback runs after the count has reached 0.
    EXPECT_EQ(said, "250,188,125,63,0,done");
    EXPECT_FALSE(player.Sees("CoinFlight"));
}

TEST_F(ExamplesTest, CoinsLandAlsoWhenTheirBarIsGone)
{
    Ref<Node> bar = Scene::Root().Add("Bar");
    App::UI.Open<CoinFlight>({.total = 10, .icon = bar});
    player.Wait(0.1f);
    // The target vanishes in mid-flight; the flight must still come to its end and close.
    bar->Destroy();
    player.Wait(3);
    EXPECT_FALSE(player.Sees("CoinFlight"));
}

TEST_F(ExamplesTest, ATapEndsTheFlight)
{
    Ref<Node> bar = Scene::Root().Add("Bar");
    CoinsInFlight.Calls(bar, [](int coins) { said += ToText(coins) + ","; });
    App::UI.Open<CoinFlight>({.total = 10, .icon = bar, .canInterrupt = true});
    player.Wait(1);
    Scene::Press({300, 300});
    player.Wait(3);
    // The tap takes the count from 10 straight to 0, without the steps between.
    EXPECT_EQ(said, "10,0,");
}

struct TileTest : ExamplesTest
{
    Ref<Tile> one = Scene::Root().AddTemplate("Tile")->Get<Tile>();
    // Copied from `one`, so it has to be declared after it. The copy is made before the listeners
    // are connected, and only `one` writes to the log.
    Ref<Tile> two = one->node.Copy()->Get<Tile>();

    TileTest()
    {
        one->node.name = "one";
        two->node.position = {400, 0};
        one->tapped.Calls(one, [] { said += "tap,"; });
        one->lifted.Calls(one, [] { said += "lift,"; });
        one->dropped.Calls(one, [] { said += "drop,"; });
    }
};

TEST_F(TileTest, MoreThanFiftyUnitsMakeADrag)
{
    player.Tap("one");
    player.Drag("one", {50, 0});
    player.Drag("one", {51, 0});
    // The tap gives "tap,", the drag by exactly 50 "lift,tap," and the one by 51 "lift,drop,". A
    // tile is thus lifted before it is known whether the move becomes a drag.
    EXPECT_EQ(said, "tap,lift,tap,lift,drop,");
}

TEST_F(TileTest, DealsIn)
{
    two->DealIn(0.1f, 0.4f);
    // Invisible within the same call, so no frame shows the tile in its place before it is dealt.
    EXPECT_EQ(two->node.alpha, 0);
    player.Wait(1.1f);
    EXPECT_EQ(two->node.position, (Vec2{400, 0}));
    EXPECT_EQ(two->node.alpha, 1);
}

TEST_F(TileTest, APairLeavesAFreeBoardWhateverHappens)
{
    Ref<PairRemover> remover = Scene::Root().Add("remover")->Add<PairRemover>();
    remover->busy.Calls(remover, [](bool busy) { said += busy ? "busy," : "free,"; });
    remover->Remove(one, two);
    player.Wait(0.1f);
    EXPECT_EQ(said, "busy,");
    two->node.Destroy(); // a hammer hits in the middle
    // Checked without a wait: the board is free as soon as one of the two is destroyed. Otherwise
    // it would stay busy for a pair that can no longer finish.
    EXPECT_EQ(said, "busy,free,");
    player.Wait(0.1f);
    // The partner goes as well, although only `two` was destroyed from outside.
    EXPECT_FALSE(one);
}

TEST_F(ExamplesTest, TheSettingsPageGrowsWithItsTextsAndRefusesAChange)
{
    // The items keep pointers to these values, so they have to outlive the page's use of them.
    Value<bool> sound = true, music = false;
    SwitchItem refusing{.title = "Music", .value = &music, .accepts = [](bool) { return false; }};
    SwitchItem wordy{.title = "Sound", .summary = std::string(200, 'x'), .value = &sound};
    App::UI.Open<SettingsPage>({.items = {refusing, wordy}});
    player.Wait(0.1f);
    Ref<SettingsPage> page = App::UI.Get<SettingsPage>();
    std::vector<Ref<Toggle>> switches = page->node.GetAll<Toggle>();
    Ref<Node> rows = page->node.Child("content");
    float first = rows->Children()[0]->Area().Size().y, second = rows->Children()[1]->Area().Size().y;
    // The height of a row without a summary; the 200 letters make the second row higher.
    EXPECT_EQ(first, 116 + 48);
    EXPECT_GT(second, first);
    EXPECT_FLOAT_EQ(rows->Area().Size().y, first + second);
    // Two rows fit into the window, so there is nothing to scroll.
    EXPECT_FALSE(page->node.Child<Scroll>("window")->enabled);

    EXPECT_TRUE(switches[1]->IsOn());
    // Emits the signal directly, so the position of the switch on the page does not matter. The
    // first refuses to turn on, the second turns off and writes that to `sound`.
    switches[0]->node.clicked({});
    switches[1]->node.clicked({});
    EXPECT_FALSE(switches[0]->IsOn());
    EXPECT_FALSE(sound.Get());

    // The page is still open, so this replaces the items: `rows` stays valid and has 20 children,
    // not 22.
    App::UI.Open<SettingsPage>({.items = std::vector(20, refusing)});
    EXPECT_EQ(rows->Children().size(), 20);
    EXPECT_EQ(rows->Area().Size().y, 20 * first); // in the same frame
    EXPECT_TRUE(page->node.Child<Scroll>("window")->enabled);

    player.Tap("btn_close");
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("Page"));
}

TEST_F(ExamplesTest, AButtonHasOneAction)
{
    Ref<Node> button = Scene::Root().Add("button");
    button->size = {100, 100};
    OnClick(button, button, [] { said += "first"; });
    OnClick(button, button, [] { said += "second"; });
    player.Tap("button");
    EXPECT_EQ(said, "second");
    // The second call replaces the action and uses the ButtonFeel that is already there.
    EXPECT_EQ(button->GetAll<ButtonFeel>().size(), 1);
}

struct StageTest : ExamplesTest
{
    Ref<Node> game = Scene::Root().Add("Game");
    Ref<Stage> stage = game->Add<Stage>();

    StageTest()
    {
        // Bound to the root and not to the game, so that the listeners outlive a game that a test
        // destroys.
        stage->frozen.Calls(&Scene::Root(), [] { said += "frozen,"; });
        stage->dimmed.Calls(&Scene::Root(), [](bool dim) { said += dim ? "dim," : "bright,"; });
        stage->lost.Calls(&Scene::Root(), [] { said += "lost"; });
    }
};

TEST_F(StageTest, TheClockStandsStillInMenusAndGoesOnWhereItWas)
{
    player.Wait(2.75f);
    stage->HoldClock();
    player.Wait(10);
    EXPECT_EQ(stage->seconds.Get(), 2);
    stage->RunClock();
    player.Wait(0.3f);
    // The clock was held at 2.75, and 0.3 more makes 3.05. Had the fraction been dropped, it would
    // show 2.
    EXPECT_EQ(stage->seconds.Get(), 3);
}

TEST_F(StageTest, LosingTakesItsTime)
{
    player.Wait(1);
    stage->Lose();
    EXPECT_EQ(said, "frozen,");
    player.Wait(1.6f);
    EXPECT_EQ(said, "frozen,dim,");
    player.Wait(1.8f);
    EXPECT_EQ(said, "frozen,dim,bright,lost");
}

TEST_F(StageTest, TheEndDiesWithItsGame)
{
    stage->Lose();
    player.Wait(2);
    game->Destroy();
    player.Wait(5);
    // Neither "bright," nor "lost" follows: what was left of the ending went with the game.
    EXPECT_EQ(said, "frozen,dim,");
}

// ---- the stack of screens

class Plain : public UIView
{
    void OnEnter() override { said += node.name + " enters,"; }
    void OnRefresh() override { said += node.name + " refreshes,"; }
    // Takes long enough for a test to look at a screen that is closing but still visible.
    Task PlayExitAnimation() override { return node.FadeTo(0, 0.2f); }
};

struct Home : Plain
{
    // Open is given only the type, so the layer and the name of the screen come from here.
    static constexpr ScreenInfo Info{UILayer::BaseLayer, "Home"};
};
struct Shop : Plain
{
    static constexpr ScreenInfo Info{UILayer::BaseLayer, "Shop"};
};
struct Popup : Plain
{
    static constexpr ScreenInfo Info{UILayer::PopupLayer, "Popup"};
};
struct Toast : Plain
{
    static constexpr ScreenInfo Info{UILayer::TopLayer, "Toast"};
};

struct UIKitTest : ExamplesTest
{
    UIKitTest()
    {
        Assets::AddFolder("templates");
        Register<Home, Shop, Popup, Toast>();
    }

    template <class Screen> void Open()
    {
        App::UI.Open<Screen>();
        // Opening is asynchronous; the wait lets the screen load and enter.
        player.Wait(0.1f);
    }
};

TEST_F(UIKitTest, AScreenCoversTheOneBelowOnItsLayer)
{
    Open<Home>();
    Open<Popup>();
    EXPECT_TRUE(player.Sees("Home"));
    EXPECT_TRUE(App::UI.Shows(UILayer::PopupLayer));
    Open<Shop>(); // lower than the popup, which it hides
    EXPECT_FALSE(player.Sees("Popup"));
    EXPECT_EQ(said, "Home enters,Popup enters,Shop enters,");
    // The shown screen has the order 200, while the hidden popup is at 0.
    EXPECT_EQ(App::UI.Get<Shop>()->node.order, 200);
    EXPECT_EQ(App::UI.Get<Popup>()->node.order, 0);
}

TEST_F(UIKitTest, TheTopLayerIsNeverHidden)
{
    Open<Toast>();
    Open<Popup>();
    Open<Home>();
    EXPECT_FALSE(player.Sees("Popup"));
    EXPECT_TRUE(player.Sees("Toast"));
}

TEST_F(UIKitTest, ClosingUncoversAndRefreshes)
{
    Open<Home>();
    Open<Shop>();
    EXPECT_FALSE(player.Sees("Home"));
    said.clear();
    App::UI.Close<Shop>([] { said += "closed"; });
    // The shop is already closing, so this second request is dropped together with its callback.
    App::UI.Close<Shop>([] { said += "never"; });
    player.Wait(0.1f);
    // After 0.1 of the 0.2 seconds of fading the shop is still visible, and Home stays covered
    // until the end.
    EXPECT_TRUE(player.Sees("Shop"));
    player.Wait(0.2f);
    EXPECT_FALSE(player.Sees("Shop"));
    EXPECT_TRUE(player.Sees("Home"));
    // Home has entered before, so it is only refreshed, and that happens before the callback.
    EXPECT_EQ(said, "Home refreshes,closed");
}

TEST_F(UIKitTest, WhatIsCoveredAtOnceEntersWhenItIsUncovered)
{
    App::UI.Open<Home>();
    App::UI.Open<Shop>();
    player.Wait(0.1f);
    App::UI.Close<Shop>();
    player.Wait(0.3f);
    // Home was covered before it could enter. It catches up when the shop closes, with the refresh
    // first.
    EXPECT_EQ(said, "Shop enters,Home refreshes,Home enters,");
}

TEST_F(UIKitTest, ASecondOpenWhileLoadingGivesNone)
{
    Later<Ref<Home>> first = App::UI.Open<Home>(), second = App::UI.Open<Home>();
    EXPECT_TRUE(first.Running());
    EXPECT_TRUE(second.Done());
    // Done at once but with an empty reference, so callers have to check the result.
    EXPECT_FALSE(*second.Result());
    player.Wait(0.1f);
    EXPECT_EQ(*first.Result(), App::UI.Get<Home>());

    Later<Ref<Home>> third = App::UI.Open<Home>();
    // Home is loaded by now, so the result is there without a wait. It is the same screen,
    // refreshed instead of entered again.
    EXPECT_EQ(*third.Result(), *first.Result());
    EXPECT_EQ(said, "Home enters,Home refreshes,");
}

TEST_F(UIKitTest, ClosingAllAbandonsWhatIsLoading)
{
    App::UI.Open<Home>();
    // Closes a screen that has not appeared yet; it must not turn up when its loading ends.
    App::UI.CloseAll();
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("Home"));
}

} // namespace game
