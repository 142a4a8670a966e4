/*
 * Tests the script language that drives the app: a fixture builds a small scene, and each test
 * plays script text against it and compares the resulting error message with an expected one. Play
 * writes the text to a file, parses it and runs it through a ScriptedPlayer, and an empty return
 * value means success. The controls answer by writing to the shared says node, so scripts can
 * check with expect that a touch or key arrived. Pixels count from the top left, while world
 * positions have their origin at the centre and y pointing up.
 */
#include "app/Script.h"
#include "app/Host.h"
#include "app/Options.h"
#include "app/ScriptedPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "engine/ui/TextField.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <fstream>
#include <gtest/gtest.h>

namespace app
{

using namespace engine;

// Runs scripts on a screen that has one control of each kind.
class ScriptTest : public testing::Test
{
protected:
    // Runs after the members exist, so the scene and host are ready. The handlers capture this and
    // read says when they fire, which is why they may be connected before says is assigned on the
    // last line.
    ScriptTest()
    {
        Ref<Node> shop = Add(Scene::Root(), "Shop", {0, 500});
        Ref<Node> buy = Add(shop, "btn_buy", {});
        buy->clicked.Connect(buy, [=, this] { Say("bought"); });
        Add(buy, "label", {})->text = "Buy";

        Ref<Node> tile = Add(Scene::Root(), "tile", {0, -300});
        tile->pressed.Connect(tile, [=, this] { Say("lifted"); });
        tile->dragged.Connect(tile, [=](Pointer pointer) { tile->SetWorldPosition(pointer.at); });
        tile->released.Connect(tile, [=, this] { Say("put down"); });

        // Has no handler and doesn't block the pointer, so it can be the end of a drag but can't
        // be tapped.
        Add(Scene::Root(), "place", {300, -300});
        Add(Scene::Root(), "name", {0, -800})->Add<TextField>();
        // Lies outside the screen, whose right edge is at x = 540 in world units.
        Add(Scene::Root(), "far", {5000, 0})->blocksPointer = true;
        Add(Scene::Root(), "ghost", {})->Hide();

        // The curtain has the same position and size and is added later, so it lies on top and
        // takes the touches until a test hides it.
        Ref<Node> covered = Add(Scene::Root(), "btn_covered", {-300, 0});
        covered->clicked.Connect(covered, [this] { Say("reached through the curtain"); });
        Add(Scene::Root(), "curtain", {-300, 0})->blocksPointer = true;

        says = Add(Scene::Root(), "says", {300, 800});
    }

    static Ref<Node> Add(Ref<Node> parent, const std::string& name, Vec2 position)
    {
        Ref<Node> node = parent->Add(name);
        node->position = position;
        node->size = {100, 100};
        return node;
    }

    void Say(const std::string& text) { says->text = text; }

    // Runs a script. Returns its error message, or an empty string.
    std::string Play(const std::string& text)
    {
        std::string file = folder.path + "/played";
        // The temporary stream closes at the end of this statement, so the text is on disk before
        // Script opens the file.
        std::ofstream(file) << text;
        try
        {
            ScriptedPlayer player(host);
            Script(file).Play(player);
        }
        catch (const std::exception& problem)
        {
            // Cuts the file path and the separator after it, so that the rest starts with the
            // number of the script line, as in "2: tap btn_bye: ...".
            return std::string(problem.what()).substr(file.size() + 1);
        }
        return "";
    }

    // Members are built in this order, and host needs options, so options must stay above it.
    TemporaryFolder folder;
    engine::Player scene;
    Options options{.headless = true};
    Host host{options};
    Ref<Node> says;
};

TEST_F(ScriptTest, TapsPressesAndDrags)
{
    EXPECT_EQ(Play("tap btn_buy\nexpect says bought"), "");
    EXPECT_EQ(Play("press tile\nexpect says lifted\nmove 540,100\nrelease\nexpect says put down"), "");
    // Pixel y 1170 is world y 0, so moving to 540,100 puts the tile at x = 540 - 540 = 0 and y =
    // 1170 - 100 = 1070.
    EXPECT_EQ(Scene::Root().Child("tile")->position, (Vec2{0, 1070}));
    EXPECT_EQ(Play("drag tile place 0.5"), "");
    EXPECT_EQ(Scene::Root().Child("tile")->position, Scene::Root().Child("place")->position);
}

// The drag covers 300 units in x, from 0 to 300. Half a second at 60 frames a second gives 30
// steps of 10 units.
TEST_F(ScriptTest, ADragMovesFrameByFrame)
{
    std::vector<float> steps;
    Ref<Node> tile = Scene::Root().Child("tile");
    tile->dragged.Connect(tile, [&](Pointer pointer) { steps.push_back(pointer.moved.x); });
    EXPECT_EQ(Play("drag tile place 0.5"), "");
    EXPECT_EQ(steps.size(), 30u);
    for (float step : steps)
        EXPECT_NEAR(step, 10, 0.1f);
}

TEST_F(ScriptTest, TargetsAreNamesPathsAndPixels)
{
    // A path may skip levels: Shop/label finds the label inside btn_buy, and a tap on the label
    // reaches the button around it. The pixel 540,670 is the centre of Shop, as 1170 - 670 = 500.
    for (std::string target : {"btn_buy", "Shop/btn_buy", "Shop/label", "label", "540,670"})
    {
        // Clears the text of the previous round, so an old "bought" can't satisfy the next target.
        Say("");
        EXPECT_EQ(Play("tap " + target + "\nexpect says bought"), "") << target;
    }
}

TEST_F(ScriptTest, TouchesTheTopmostReachableMatch)
{
    for (int number : {1, 2, 3})
    {
        // The twins are centred at x = -90, 20 and 130 and are 100 wide, so they don't overlap.
        // Without a lid the one added last is touched; once the lid covers it, the choice falls
        // back to twin 2.
        Ref<Node> tile = Add(Scene::Root(), "twin", {float(number * 110 - 200), 300});
        tile->clicked.Connect(tile, [=, this] { Say("twin " + std::to_string(number)); });
    }
    EXPECT_EQ(Play("tap twin\nexpect says twin 3"), "");
    Add(Scene::Root(), "lid", {130, 300})->blocksPointer = true;
    EXPECT_EQ(Play("tap twin\nexpect says twin 2"), "");
}

TEST_F(ScriptTest, WaitsUntilTheTargetAppears)
{
    Scene::After(3, [] { Scene::Root().Child("ghost")->Show(); });
    Scene::After(4, [] { Scene::Root().Child("curtain")->Hide(); });
    // The first expect holds until second 3 and the tap until second 4, when the curtain no longer
    // covers the button. A hidden node counts as absent, though it is still in the scene.
    EXPECT_EQ(Play("expect ghost\ntap btn_covered\nabsent curtain\nexpect says reached through the curtain"),
              "");
    EXPECT_NEAR(Clock::Game(), 4, 0.2);
}

TEST_F(ScriptTest, SendsKeysPauseAndResume)
{
    Scene::Root().backKey.Connect(says, [this] { Say("back"); });
    ThisDevice().paused.Connect(says, [this](bool paused) { Say(paused ? "paused" : "resumed"); });
    EXPECT_EQ(Play("back\nexpect says back\npause\nwait 60\nexpect says paused\nresume\nexpect says resumed"),
              "");
    // The 60 seconds of waiting pass on the real clock alone, because game time stands still
    // during the pause.
    EXPECT_LT(Clock::Game(), 1);
    EXPECT_GT(Clock::Real(), 60);
    // Unquoted words are joined by a single space, \b deletes the x before it, and the quotes keep
    // # from starting a comment.
    EXPECT_EQ(Play("tap name\ntype Koi  carpx\\b \"# 1\"\nexpect name \"Koi carp # 1\""), "");
}

TEST_F(ScriptTest, ARestartKeepsTheDate)
{
    Assets::AddFolder("templates");
    Clock::SetUnixMs(1'700'000'000'000);
    EXPECT_EQ(Play("wait 2\nrestart"), "");
    // The two seconds waited add 2000 ms to the date, and the restart must not set it back.
    EXPECT_NEAR(double(Clock::UnixMs()), 1'700'000'002'000., 50);
}

TEST_F(ScriptTest, ARestartedProgramIsInTheForeground)
{
    Assets::AddFolder("templates");
    EXPECT_EQ(Play("pause\nrestart"), "");
    EXPECT_FALSE(ThisDevice().paused.Get());
}

// The cases share one scene, so the order matters: the case that leaves the finger down comes
// last.
TEST_F(ScriptTest, FailedCommandsSayWhatIsThereInstead)
{
    struct
    {
        std::string script, complaint;
    } cases[]{
        {"wait 1\ntap btn_bye",
         "2: tap btn_bye: there is no btn_bye, the nearest are Shop/btn_buy, name, tile"},
        {"tap btn_covered", "1: tap btn_covered: btn_covered is covered by curtain"},
        {"tap ghost", "1: tap ghost: ghost is hidden"},
        {"tap far", "1: tap far: far is outside the screen"},
        {"tap 1080,4", "1: tap 1080,4: 1080,4 is outside the screen"},
        {"tap place", "1: tap place: nothing at place can be touched"},
        {"expect Shop Sell", "1: expect Shop Sell: Shop reads 'Buy'"},
        {"expect Stop/btn_buy", "1: expect Stop/btn_buy: there is no Stop/btn_buy, the nearest are "
                                "Shop/btn_buy, Shop/btn_buy/label, name"},
        {"absent tile", "1: absent tile: tile is still there"},
        {"release", "1: release: the finger is not down"},
        {"shot x.png 30", "1: shot x.png 30: can't save x.png: its sides must have 1 to 16384 pixels"},
        {"press tile\npress btn_buy", "2: press btn_buy: the finger is down already"},
    };
    for (auto& [script, complaint] : cases)
        EXPECT_EQ(Play(script), complaint);
}

TEST_F(ScriptTest, SyntaxErrorsAreReportedBeforeTheRun)
{
    struct
    {
        std::string script, complaint;
    } cases[]{
        {"tap btn_buy\n\n# then\ntapp btn_buy", "4: there is no command tapp"},
        {"tap", "1: missing argument; usage: tap TARGET"},
        {"wait long", "1: 'long' should be a number; usage: wait SECONDS"},
        {"wait -1", "1: '-1' should be a number; usage: wait SECONDS"},
        {"tap btn_buy btn_sell", "1: unexpected 'btn_sell'; usage: tap TARGET"},
        {"absent 540,1200", "1: 540,1200 is not the name of a node; usage: absent NODE"},
        {"type \"Koi", "1: unclosed quote"},
    };
    for (auto& [script, complaint] : cases)
        EXPECT_EQ(Play(script), complaint);
    // The first case has a valid tap before its bad line, so "bought" would stand here if commands
    // ran while the rest was still being parsed.
    EXPECT_EQ(says->text, "");
}

} // namespace app
