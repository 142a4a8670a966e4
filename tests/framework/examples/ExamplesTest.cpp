#include "AppPlayer.h"
#include "CoinFlight.h"
#include "Services.h"
#include "SettingsPage.h"
#include "Stage.h"
#include "Tile.h"
#include "WinPopup.h"
#include "engine/assets/Assets.h"
#include "engine/templates/Template.h"
#include "engine/ui/Toggle.h"
#include "framework/ui/UIKit.h"
#include <filesystem>

namespace game::examples
{
namespace
{

std::string eventLog;

struct ExamplesTest : testing::Test
{
    AppPlayer player;

    ExamplesTest()
    {
        Register<CardAnimation, CoinFlight, SettingsPage, SwitchRow, Tile, WinPopup>();
        Assets::AddFolder("examples/templates");
        player.Wait(0.1f);
        eventLog.clear();
        Wallet::coins = 0;
    }
};

TEST_F(ExamplesTest, WinPopupPaysOnce)
{
    App::UI->OpenAsync<WinPopup>({.reward = 25});
    player.Wait(2);
    EXPECT_EQ(player.Read("txt_coins"), "25");

    player.Tap("btn_claim");
    player.Tap("btn_claim");
    EXPECT_EQ(Wallet::coins, 25);

    player.Wait(1);
    EXPECT_FALSE(player.Sees("WinPopup"));
}

TEST_F(ExamplesTest, WinPopupPaysTheAmountShown)
{
    App::UI->OpenAsync<WinPopup>({.reward = 25});
    player.Wait(1);
    App::UI->OpenAsync<WinPopup>({.reward = 30});
    EXPECT_EQ(player.Read("txt_coins"), "30");

    player.Tap("btn_double");
    PhoneAds::callback(true);
    EXPECT_EQ(Wallet::coins, 60);
}

TEST_F(ExamplesTest, AdThatEndsAfterThePopupPaysNothing)
{
    App::UI->OpenAsync<WinPopup>({.reward = 25});
    player.Wait(1);
    player.Tap("btn_double");

    App::UI->Close<WinPopup>();
    player.Wait(60);
    PhoneAds::callback(true);
    EXPECT_EQ(Wallet::coins, 0);
}

TEST_F(ExamplesTest, AllTemplatesCanBeCreated)
{
    std::filesystem::path folder = "examples/templates";
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file())
            Scene::Root().AddTemplate(std::filesystem::relative(file, folder).replace_extension().string());
}

TEST_F(ExamplesTest, CoinFlightReportsTheRemainingCoins)
{
    Ref<Node> bar = Scene::Root().Add("Bar");
    App::Event->AddEvent(OnCoinsInFlight, bar, [](int coins) { eventLog += ToText(coins) + ","; });
    App::UI->OpenAsync<CoinFlight>({.total = 250, .then = [] { eventLog += "done"; }});
    player.Wait(1);
    EXPECT_EQ(player.Read("txt_text"), "+250");
    player.Wait(2);
    EXPECT_EQ(eventLog, "250,188,125,63,0,done");
    EXPECT_FALSE(player.Sees("CoinFlight"));
}

TEST_F(ExamplesTest, CoinFlightSurvivesTheEndOfItsBar)
{
    Ref<Node> bar = Scene::Root().Add("Bar");
    App::Event->AddEvent(OnCoinsInFlight, bar, [] { throw std::runtime_error("on purpose"); });
    App::UI->OpenAsync<CoinFlight>({.total = 10});
    player.Wait(0.1f);
    EXPECT_EQ(player.Errors().size(), 1);
    bar->Destroy();
    player.Wait(3);
    EXPECT_FALSE(player.Sees("CoinFlight"));
}

TEST_F(ExamplesTest, TapEndsTheCoinFlight)
{
    Ref<Node> bar = Scene::Root().Add("Bar");
    App::Event->AddEvent(OnCoinsInFlight, bar, [](int coins) { eventLog += ToText(coins) + ","; });
    App::UI->OpenAsync<CoinFlight>({.total = 10, .canInterrupt = true});
    player.Wait(1);
    Scene::Press({300, 300});
    player.Wait(3);
    EXPECT_EQ(eventLog, "10,0,");
}

struct TileTest : ExamplesTest
{
    Ref<Tile> one = Scene::Root().AddTemplate("Tile")->Get<Tile>();
    Ref<Tile> two = one->node.Copy()->Get<Tile>();

    TileTest()
    {
        one->node.name = "one";
        two->node.position = {400, 0};
        one->tapped.Connect(one, [] { eventLog += "tap,"; });
        one->lifted.Connect(one, [] { eventLog += "lift,"; });
        one->dropped.Connect(one, [] { eventLog += "drop,"; });
    }
};

TEST_F(TileTest, MoreThanFiftyUnitsMakeADrag)
{
    player.Tap("one");
    player.Drag("one", {50, 0});
    player.Drag("one", {51, 0});
    EXPECT_EQ(eventLog, "tap,lift,tap,lift,drop,");
}

TEST_F(TileTest, DealsIn)
{
    two->DealIn(0.1f, 0.4f);
    EXPECT_EQ(two->node.alpha, 0);
    player.Wait(1.1f);
    EXPECT_EQ(two->node.position, (Vec2{400, 0}));
    EXPECT_EQ(two->node.alpha, 1);
}

TEST_F(TileTest, BoardIsFreeAfterAnInterruptedRemoval)
{
    Ref<PairRemover> remover = Scene::Root().Add("remover")->Add<PairRemover>();
    remover->busy.Connect(remover, [](bool busy) { eventLog += busy ? "busy," : "free,"; });
    remover->Remove(one, two);
    player.Wait(0.1f);
    EXPECT_EQ(eventLog, "busy,");
    two->node.Destroy(); // destroyed during the animation, as by a hammer
    EXPECT_EQ(eventLog, "busy,free,");
    player.Wait(0.1f);
    EXPECT_FALSE(one);
}

TEST_F(ExamplesTest, SettingsRowsFitTheirTextsAndRejectChanges)
{
    Value<bool> sound = true, music = false;
    SwitchItem refusing{.title = "Music", .value = &music, .accepts = [](bool) { return false; }};
    SwitchItem wordy{.title = "Sound", .summary = std::string(200, 'x'), .value = &sound};
    App::UI->OpenAsync<SettingsPage>({.items = {refusing, wordy}});
    player.Wait(0.1f);
    Ref<SettingsPage> page = App::UI->GetUI<SettingsPage>();
    std::vector<Ref<Toggle>> switches = page->node.GetAll<Toggle>();
    Ref<Node> rows = page->node.Child("content");
    float first = rows->Children()[0]->Area().Size().y, second = rows->Children()[1]->Area().Size().y;
    EXPECT_EQ(first, 116 + 48);
    EXPECT_GT(second, first);
    EXPECT_FLOAT_EQ(rows->Area().Size().y, first + second);
    EXPECT_FALSE(page->node.Child<Scroll>("window")->enabled);

    EXPECT_TRUE(switches[1]->IsOn());
    switches[0]->node.clicked({});
    switches[1]->node.clicked({});
    EXPECT_FALSE(switches[0]->IsOn());
    EXPECT_FALSE(sound.Get());

    App::UI->OpenAsync<SettingsPage>({.items = std::vector(20, refusing)});
    EXPECT_EQ(rows->Children().size(), 20);
    EXPECT_EQ(rows->Area().Size().y, 20 * first); // in the same frame
    EXPECT_TRUE(page->node.Child<Scroll>("window")->enabled);

    player.Tap("btn_close");
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("Page"));
}

struct StageTest : ExamplesTest
{
    Ref<Node> game = Scene::Root().Add("Game");
    Ref<Stage> stage = game->Add<Stage>();

    StageTest()
    {
        stage->frozen.Connect(&Scene::Root(), [] { eventLog += "frozen,"; });
        stage->dimmed.Connect(&Scene::Root(), [](bool dim) { eventLog += dim ? "dim," : "bright,"; });
        stage->lost.Connect(&Scene::Root(), [] { eventLog += "lost"; });
    }
};

TEST_F(StageTest, ClockPausesInMenus)
{
    player.Wait(2.75f);
    stage->HoldClock();
    player.Wait(10);
    EXPECT_EQ(stage->seconds.Get(), 2);
    stage->RunClock();
    player.Wait(0.3f);
    EXPECT_EQ(stage->seconds.Get(), 3);
}

TEST_F(StageTest, LoseRunsTheEndSequence)
{
    player.Wait(1);
    stage->Lose();
    EXPECT_EQ(eventLog, "frozen,");
    player.Wait(1.6f);
    EXPECT_EQ(eventLog, "frozen,dim,");
    player.Wait(1.8f);
    EXPECT_EQ(eventLog, "frozen,dim,bright,lost");
}

TEST_F(StageTest, EndSequenceStopsWithTheGame)
{
    stage->Lose();
    player.Wait(2);
    game->Destroy();
    player.Wait(5);
    EXPECT_EQ(eventLog, "frozen,dim,");
}

} // namespace
} // namespace game::examples
