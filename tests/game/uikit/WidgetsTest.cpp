/*
 * Checks widgets, UI effects and the screenshot capture of the sdk. Tests with a player build
 * nodes below `player.top`, attach a component or start an effect, send input through the player
 * or straight to Scene, and let frames pass with Wait(). They then compare positions, scales,
 * visibility or a string that callbacks append to, which proves the order of events as well as
 * their number. World coordinates start at the screen's centre with y upwards, so a screen of 1080
 * x 2340 reaches from -540 to 540 and from -1170 to 1170.
 */
#include "engine/host/Device.h"
#include "sdk/uikit/Binding.h"
#include "sdk/uikit/EditorScreenshotCapture.h"
#include "sdk/uikit/widgets/AppBar.h"
#include "sdk/uikit/widgets/ButtonScaleEffect.h"
#include "sdk/uikit/widgets/DragManipulator.h"
#include "sdk/uikit/widgets/HighlightMatches.h"
#include "uikit/KitPlayer.h"
#include <filesystem>

namespace game
{
namespace
{

TEST(HighlightMatchesTest, IgnoresCase)
{
    EXPECT_EQ(sdk::HighlightMatches("Level level", "LEVEL", "#FF0000"),
              "<color=#FF0000>Level</color> <color=#FF0000>level</color>");
    // Case is ignored outside ASCII too, and the result keeps the spelling of the text, not that
    // of the query.
    EXPECT_EQ(sdk::HighlightMatches("Viel Ärger, УРОВЕНЬ 5", "ärger", "#FF0000"),
              "Viel <color=#FF0000>Ärger</color>, УРОВЕНЬ 5");
    EXPECT_EQ(sdk::HighlightMatches("УРОВЕНЬ 5", "уровень", "#FF0000"), "<color=#FF0000>УРОВЕНЬ</color> 5");
    // An empty query marks nothing, instead of matching at each position.
    EXPECT_EQ(sdk::HighlightMatches("Level", "", "#FF0000"), "Level");
    EXPECT_EQ(sdk::HighlightMatches("", "x", "#FF0000"), "");
}

TEST(AppBarTest, ShowsActionsThatDoSomething)
{
    KitPlayer player;
    Ref<Node> node = player.top->AddTemplate("Resources/widgets/app_bar");
    // Measured before Init(), to show that a single visible action takes no width from the title.
    const float titleWidth = node->Child("txt_page_title")->size.x;
    // Only the first action has a callback. The leading action and the second one are empty, so
    // their buttons must be hidden.
    node->Get<sdk::AppBar>()->Init(
        {.BackgroundColor = Color{1, 0, 0}, .LeadingAction = {{}}, .Actions = {{[] {}}, {}}});
    EXPECT_TRUE(node->Child("btn_action")->Shown());
    EXPECT_FALSE(node->Child("btn_action_2")->Shown());
    EXPECT_EQ(node->Child("txt_page_title")->size.x, titleWidth);
    EXPECT_FALSE(node->Child("btn_leading")->Shown());
    EXPECT_EQ(node->Child("bar_background")->sprite, "white") << "no picture that would tint the color";
}

TEST(DragManipulatorTest, ClampRectKeepsAPartVisible)
{
    const Rect screen{{0, 0}, {100, 100}};
    // At least 10 units must stay visible inside a padding of 5. A width of 20 far to the left
    // ends at x = -5, as its right edge is then at 15 = 5 + 10. Far up, y ends at 85 = 100 - 5 -
    // 10. A width of 300 may go to -285, where its right edge is at 15 again.
    auto corner = [&](Vec2 at, Vec2 size) {
        return sdk::ClampRect(screen, {at, at + size}, {10, 10}, 5).min;
    };
    EXPECT_EQ(corner({50, 50}, {20, 20}), (Vec2{50, 50}));
    EXPECT_EQ(corner({-500, 500}, {20, 20}), (Vec2{-5, 85}));
    EXPECT_EQ(corner({-500, 0}, {300, 20}), (Vec2{-285, 0}));
}

TEST(DragManipulatorTest, DragsAndTaps)
{
    KitPlayer player;
    Ref<Node> element = player.top->Add("element");
    element->size = {100, 100};
    auto drag = element->Add<sdk::DragManipulator>();
    std::string events;
    drag->tapped.Connect(drag, [&] { events += "tapped "; });
    drag->dragEnded.Connect(drag, [&] { events += "dragged "; });
    player.Tap("element");
    // Too short to count as a drag: the element stays where it is, and this gives the second
    // "tapped".
    player.Drag("element", {3, 0});
    EXPECT_EQ(element->position, Vec2());
    player.Drag("element", {200, 100});
    EXPECT_EQ(element->position, (Vec2{200, 100}));
    player.Drag("element", {5000, 0});
    // A position is the centre of the node. The left edge of the element stops at 468, which is 60
    // + 12 = 72 inside the screen edge at 540, so the centre of its 100 units is at 518.
    EXPECT_EQ(element->position, (Vec2{540 - 60 - 12 + 50, 100}));
    EXPECT_EQ(events, "tapped tapped dragged dragged ");
    player.top->mirrored = true; // right-to-left layout
    player.Drag("element", {5000, 0});
    // The finger moves in world coordinates, so the limit on the right must hold there, whatever
    // the mirrored local position is.
    EXPECT_EQ(element->WorldPosition(), (Vec2{540 - 60 - 12 + 50, 100}));
    ThisDevice().safeArea.top = 100; // it must not get stuck under the notch
    player.Drag("element", {-5000, 5000});
    // The safe area lowers the upper limit from 1170 to 1070. The bottom edge stops 72 below it,
    // at 998, so the centre is at 1048.
    EXPECT_EQ(element->WorldPosition(), (Vec2{-540 + 60 + 12 - 50, 1170 - 100 - 60 - 12 + 50}));

    // Custom bounds replace the screen. With 100 units visible and no padding, the left and bottom
    // edges stop at 200 - 100 = 100, so the centre is at 150. The horizontal drag also pulls y
    // back into the bounds.
    drag->bounds = [] { return Rect{{-200, -200}, {200, 200}}; };
    drag->minVisible = {100, 100};
    drag->padding = 0;
    player.Drag("element", {5000, 0});
    EXPECT_EQ(element->WorldPosition(), (Vec2{150, 150}));
}

TEST(DragManipulatorTest, AButtonInAWindowDragsItFromWhereItIs)
{
    KitPlayer player;
    Ref<Node> window = player.top->Add("window"), button = window->Add("button");
    window->size = {400, 400};
    button->size = {100, 100};
    // Away from the window's centre, where the first drag presses, so that this drag starts on the
    // window itself.
    button->position = {0, 100};
    button->clicked.Connect(button, [] {});
    auto drag = window->Add<sdk::DragManipulator>();
    std::string events;
    drag->dragStarted.Connect(drag, [&] { events += "started "; });
    drag->dragEnded.Connect(drag, [&] { events += "ended "; });
    player.Drag("window", {-100, 0});
    window->position = {50, 300}; // moved by the app
    player.Drag("button", {70, 30});
    // The drag adds to the place the app chose, 50 + 70 and 300 + 30, and not to where the
    // previous drag ended.
    EXPECT_EQ(window->position, (Vec2{120, 330}));
    player.Wait(0.1f);
    EXPECT_EQ(events, "started ended started ended ");
}

TEST(DragManipulatorTest, AWindowStaysWhileItsButtonIsTapped)
{
    KitPlayer player;
    Ref<Node> window = player.top->Add("window"), button = window->Add("button");
    // The button covers the whole window, so a press on the window always lands on the button.
    window->size = button->size = {300, 300};
    window->Add<sdk::DragManipulator>();
    button->clicked.Connect(button, [] {});
    player.Wait(0.1f);
    player.Drag("button", {100, 0});
    player.Wait(0.1f);
    const Vec2 place = window->WorldPosition();
    player.Drag("button", {3, 0}); // a finger slips a little
    EXPECT_EQ(window->WorldPosition(), place);
}

TEST(DragManipulatorTest, ADragBackToItsStartIsNoTap)
{
    KitPlayer player;
    Ref<Node> window = player.top->Add("window");
    window->size = {400, 400};
    auto drag = window->Add<sdk::DragManipulator>();
    int taps = 0;
    drag->tapped.Connect(drag, [&] { ++taps; });
    player.Wait(0.1f);
    // The release is only 1 unit from the press, but the finger was 50 units away in between.
    // Comparing just the two end points would report a tap.
    Scene::Press({});
    for (float x : {50.f, 0.f, 1.f})
        Scene::Drag({x, 0});
    Scene::Release({1, 0});
    EXPECT_EQ(taps, 0);
}

TEST(ButtonScaleEffectTest, ReturnsToTheScaleOfTheNode)
{
    KitPlayer player;
    Ref<Node> button = player.top->Add("button");
    button->size = {200, 200};
    button->scale = 0.5f;
    button->Add<sdk::ButtonScaleEffect>();
    // The second round also shows that the first one restored the scale: a wrong value would be
    // taken as the new normal scale.
    for (Vec2 end : {Vec2{}, Vec2{500, 0}}) // on the button, and off it
    {
        Scene::Press({});
        player.Wait(0.1f);
        EXPECT_FLOAT_EQ(button->scale, 0.8f);
        Scene::Drag(end);
        Scene::Release(end);
        player.Wait(0.1f);
        EXPECT_FLOAT_EQ(button->scale, 0.5f);
    }
}

TEST(SlideInFromBottomTest, EndsAtItsTargetWhenStartedTwice)
{
    KitPlayer player;
    Ref<Node> window = player.top->Add("window");
    sdk::SlideInFromBottom(window, 100, 300);
    player.Wait(0.05f);
    sdk::SlideInFromBottom(window, 100, 300);
    // The second start goes back to the beginning at once, 300 below the target: 100 - 300 = -200.
    // It must not take the half-way position of the first run as its target.
    EXPECT_EQ(window->position.y, -200);
    player.Wait(0.3f);
    EXPECT_EQ(window->position.y, 100);
    EXPECT_EQ(window->alpha, 1);
}

TEST(ViewBinderTest, ClearRemovesAllBindings)
{
    KitPlayer player;
    Ref<Node> button = player.top->Add("button");
    auto binder = player.top->Add<sdk::UIToolkitViewBinder>();
    Value<int> first(1), second(2);
    Value<bool> isShown(false);
    std::string seen;
    auto show = [&](int number) { seen += ToText(number); };
    binder->BindState(first, show);
    binder->BindCommand(button, [&] { show(0); });
    // An empty command is allowed: the click below must neither fail nor lose the command bound
    // before.
    binder->BindCommand(button, {});
    binder->BindShown(button, isShown);
    EXPECT_FALSE(button->Shown());
    // The binding has already hidden the button, so the signal is called directly instead of
    // through a tap.
    button->clicked({});
    binder->Clear();
    binder->BindState(second, show);
    isShown.Set(true);
    EXPECT_FALSE(button->Shown());
    button->clicked({});
    first.Set(5);
    second.Set(3);
    // BindState() shows the value at once, giving "1", and the first click adds "0". After
    // Clear(), the new binding adds "2"; the second click and the change of `first` add nothing,
    // and the change of `second` adds "3".
    EXPECT_EQ(seen, "1023");
}

TEST(ScreenshotCaptureTest, TakesScreenshotsOfAnySize)
{
    namespace Capture = sdk::EditorScreenshotCapture;
    KitPlayer player;
    Ref<Node> hidden = player.top->Add("hidden");
    auto path = Capture::TakeScreenshotWithResolution(600, 800, {hidden});
    // The given nodes are hidden right away and come back once the picture is taken, some frames
    // later.
    EXPECT_FALSE(hidden->Shown());
    player.Wait(0.2f);
    EXPECT_TRUE(hidden->Shown());
    EXPECT_EQ(ThisDevice().pixels, (Vec2{1080, 2340}));
    ASSERT_TRUE(path.Result());
    EXPECT_NE(path.Result()->find("/Screenshots/Screenshot_600x800_"), std::string::npos);
    EXPECT_GT(std::filesystem::file_size(*path.Result()), 10'000u);

    // The next screenshot is requested while this one may still be using its own resolution. It
    // must nevertheless get the real screen size, 1080 x 2340.
    Capture::TakeScreenshotWithResolution(600, 800);
    player.Wait(0.02f);
    auto next = Capture::TakeGameViewScreenshot();
    player.Wait(0.5f);
    EXPECT_EQ(ThisDevice().pixels, (Vec2{1080, 2340}));
    EXPECT_NE(next.Result()->find("Screenshot_1080x2340_"), std::string::npos);
    Capture::Options().screenshotFolderName = "Shop";
    Capture::Options().fileNamePrefix = "offer_";
    Capture::Options().jpgQuality = 10;
    std::string taken;
    Capture::Options().OnScreenshotTaken.Connect(hidden, [&](const std::string& file) { taken = file; });
    Capture::TakeScreenshotWithResolution(600, 800);
    player.Wait(0.2f);
    EXPECT_NE(taken.find("/Shop/offer_600x800_"), std::string::npos) << taken;
    // Both pictures have the same resolution, so the low quality must be what makes this file less
    // than half as big.
    EXPECT_LT(std::filesystem::file_size(taken), std::filesystem::file_size(*path.Result()) / 2);

    Capture::OpenScreenshotFolder();
    EXPECT_EQ(ThisDevice().openedLink, "file://" + Capture::GetScreenshotFolderPath());

    const engine::Picture dot{.width = 1, .height = 1, .pixels = {0}};
    // Two files saved directly after each other with the same prefix must get different names, or
    // the second would replace the first.
    const std::string first = Capture::Save(dot, "dot_", ".png"), second = Capture::Save(dot, "dot_", ".png");
    EXPECT_NE(first, second);
    EXPECT_TRUE(std::filesystem::exists(second)) << second;

    // Impossible sizes give an empty path at once, without waiting for a frame, and log one error
    // each.
    EXPECT_EQ(Capture::TakeScreenshotWithResolution(0, 1080).Result(), "");
    EXPECT_EQ(Capture::TakeScreenshotWithResolution(40'000, 4).Result(), "");
    EXPECT_EQ(player.Errors().size(), 2u);
}

} // namespace
} // namespace game
