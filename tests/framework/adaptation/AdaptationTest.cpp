/*
 * Changes the simulated device, its pixels, density and safe area, and checks how the adaptation
 * components rearrange their nodes. The device is shared state that components react to over the
 * next frames, so most tests change it, wait a moment and then measure in canvas units. Many run
 * through a table of screens in one scene, which also shows that a component finds its way back
 * from an earlier screen. The last test changes the language instead and checks mirroring.
 */
#include "AppPlayer.h"
#include "engine/host/Device.h"
#include "framework/adaptation/AdaptUtil.h"
#include "framework/adaptation/AlignToTop.h"
#include "framework/adaptation/ReferenceResolution.h"
#include "framework/adaptation/ReverseRoot.h"
#include "framework/adaptation/SafeAreaSizer.h"
#include "framework/adaptation/SpriteAdapter.h"
#include "framework/language/LocalizationKit.h"
#include "framework/ui/UIKit.h"

namespace game
{
namespace
{

struct AdaptationTest : testing::Test
{
    AppPlayer player;

    // The device outlives the test, so the changed values are set back for the next one.
    ~AdaptationTest() override
    {
        ThisDevice().pixels = {1080, 2340};
        ThisDevice().safeArea = {};
        ThisDevice().matchesHeight = false;
        ThisDevice().dpi = 440;
    }
};

TEST_F(AdaptationTest, AdaptCompKeepsToTheSafeArea)
{
    ThisDevice().pixels = {1350, 2400}; // the canvas is 1920 high
    ThisDevice().safeArea = {.bottom = 100, .top = 80};
    Ref<Node> screen = Scene::Root().AddTemplate("SafeScreen");
    Ref<SafeAreaSizer> sizer = screen->Get<SafeAreaSizer>();
    // 1350 pixels show 1080 units, so a pixel is 0.8 units: 80 * 0.8 = 64 at the top and 100 * 0.8
    // = 80 at the bottom.
    EXPECT_FLOAT_EQ(sizer->TopVal(), 64);
    EXPECT_FLOAT_EQ(sizer->BottomVal(), 80);
    // The edges are left, bottom, right and top. A 5 is the template's own margin, left alone on
    // sides that are not adapted.
    EXPECT_EQ(screen->Child("up")->Margins(), (Edges{5, 5, 0, 64}));
    EXPECT_EQ(screen->Child("down")->Margins(), (Edges{0, 80, 5, 5}));
    EXPECT_EQ(screen->Child("all")->Margins(), (Edges{0, 80, 0, 64}));
    EXPECT_EQ(screen->Child("sides")->Margins(), (Edges{0, 5, 0, 5}));

    // A minimized window has no size; margins calculated from it must not remain after it is
    // restored.
    for (Vec2 pixels : {Vec2{}, Vec2{1350, 2400}}) // minimized and restored
    {
        ThisDevice().pixels = pixels;
        player.Wait(0.1f);
    }
    EXPECT_EQ(screen->Child("up")->Margins(), (Edges{5, 5, 0, 64}));

    ThisDevice().safeArea = {};
    screen->Hide(); // hidden, as when another screen covers it
    player.Wait(0.1f);
    screen->Show();
    // Checked right after Show, without a wait: the screen catches up before it is seen with the
    // old margins.
    EXPECT_EQ(screen->Child("all")->Margins(), Edges{});
}

TEST_F(AdaptationTest, SidesAreOnlyPaddedIfTheAppAsksForIt)
{
    Ref<Node> screen = Scene::Root().AddTemplate("SafeScreen"), sides = screen->Child("sides");
    struct
    {
        Vec2 pixels;
        float dpi;
        bool isTablet;
    } cases[] = {{{1080, 2340}, 160, false}, {{1536, 2048}, 440, true},  {{2048, 1536}, 440, true},
                 {{1600, 2560}, 480, true},  {{1200, 2000}, 440, false}, // too slim for its resolution alone
                 {{1200, 2000}, 224, true},  {{2340, 1080}, 440, false}};
    for (auto [pixels, dpi, isTablet] : cases)
    {
        ThisDevice().pixels = pixels;
        ThisDevice().dpi = dpi;
        // Without this function no screen gets padding, not even one that AdaptUtil takes for a
        // tablet.
        App::UI->IsTablet = {};
        player.Wait(0.1f);
        EXPECT_EQ(AdaptUtil::IsTablet(), isTablet) << pixels.x;
        EXPECT_EQ(sides->Margins().left, 0) << pixels.x;

        App::UI->IsTablet = AdaptUtil::IsTablet;
        // Setting the function changes nothing about the screen, so the signal is sent by hand to
        // have the margins calculated again.
        ThisDevice().resized();
        EXPECT_NEAR(sides->Margins().left, isTablet ? 1080 * 0.077f : 0, 0.01f) << pixels.x;
        EXPECT_NEAR(sides->Margins().right, sides->Margins().left, 0.01f) << pixels.x;
    }
}

TEST_F(AdaptationTest, BarsKeepTheirSizeWhenTheScreenChangesWhileTheySlideIn)
{
    player.Wait(0.1f);
    App::UI->IsTablet = [] { return true; };
    Ref<Node> screen = App::UI->GetUIRoot()->AddTemplate("SafeScreen");
    Ref<Node> bar = screen->Child("bar");
    bar->position.y = 352;
    // So slow that the bar is still practically at its start in all checks, which makes any jump
    // visible.
    bar->MoveTo({}, 10'000);
    for (float banner : {0.f, 300.f, 0.f})
    {
        App::UI->ReserveBottom(banner);
        player.Wait(0.1f);
        // 0.846 is what two side margins of 0.077 leave of the width.
        EXPECT_NEAR(bar->Area().Size().x, screen->Area().Size().x * 0.846f, 0.01f) << banner;
        EXPECT_NEAR(bar->Area().Size().y, 352, 0.1f) << banner;
        EXPECT_NEAR(bar->position.y, 352, 0.1f) << banner;
    }
    ThisDevice().safeArea.top = 52;
    player.Wait(0.1f);
    // The bar gives up the safe area's 52 units, 352 - 52 = 300, and now sits 52 below its place
    // instead of at the start of its slide.
    EXPECT_EQ(bar->Area().Size().y, 300);
    EXPECT_EQ(bar->position.y, -52);
}

TEST_F(AdaptationTest, BarsFollowABannerThatCameOrWentWhileTheirScreenWasHidden)
{
    player.Wait(0.1f);
    App::UI->IsTablet = [] { return true; };
    for (float banner : {0.f, 300.f})
    {
        App::UI->ReserveBottom(banner);
        Ref<Node> screen = App::UI->GetUIRoot()->AddTemplate("SafeScreen");
        player.Wait(0.1f);

        screen->Hide(); // another screen covers it
        // The banner changes and changes back while the screen is hidden, so on showing it the
        // banner is as before but the safe area is not.
        App::UI->ReserveBottom(300 - banner);
        ThisDevice().safeArea.top += 50; // the phone is turned, or unfolded
        player.Wait(0.1f);
        App::UI->ReserveBottom(banner);
        screen->Show();
        player.Wait(0.1f);
        EXPECT_NEAR(screen->Child("bar")->Area().Size().x, screen->Area().Size().x * 0.846f, 0.01f) << banner;
    }
}

TEST_F(AdaptationTest, LandscapePlaceMovesNodesOnTabletsInLandscape)
{
    // A single node goes through all cases, so the second also checks that it returns to the place
    // and layout of its template.
    Ref<Node> node = Scene::Root().AddTemplate("LandscapeNode");
    const struct
    {
        Vec2 pixels, position;
        Layout::Kind layout;
    } cases[] = {{{2048, 1536}, {300, 0}, Layout::Column},
                 {{1536, 2048}, {10, 20}, Layout::Row},
                 {{2340, 1080}, {10, 20}, Layout::Row}}; // a phone
    for (const auto& [pixels, position, layout] : cases)
    {
        ThisDevice().pixels = pixels;
        player.Wait(0.1f);
        EXPECT_EQ(node->position, position) << pixels.x;
        EXPECT_EQ(node->layout.kind, layout) << pixels.x;
    }
}

TEST_F(AdaptationTest, ReferenceResolutionMatchesTheHeightOnWideScreens)
{
    struct
    {
        Vec2 pixels;
        bool matchesHeight;
    } cases[] = {{{1080, 1920}, false},
                 {{1080, 2340}, false},
                 {{2340, 1080}, true},
                 {{1200, 1920}, false},
                 {{1536, 2048}, true}};
    Scene::Root().Add("scaler")->Add<ReferenceResolution>();
    for (auto [pixels, matchesHeight] : cases)
    {
        ThisDevice().pixels = pixels;
        player.Wait(0.1f);
        EXPECT_EQ(ThisDevice().matchesHeight, matchesHeight) << pixels.x;
    }
}

TEST_F(AdaptationTest, AlignToTopKeepsTheDistance)
{
    Ref<Node> node = Scene::Root().Add("node");
    node->size = {100, 60};
    node->scale = 2;
    node->Add<AlignToTop>();
    player.Wait(0.1f);
    // The top of the canvas is at 2340 / 2 = 1170, later at 1920 / 2 = 960. The scale of 2 shows
    // that the distance is measured to the edge as it appears.
    EXPECT_FLOAT_EQ(node->ToWorld(node->Area().max).y, 1170 - 100);
    ThisDevice().pixels = {1080, 1920};
    player.Wait(0.1f);
    EXPECT_FLOAT_EQ(node->ToWorld(node->Area().max).y, 960 - 100);
}

TEST_F(AdaptationTest, SpriteAdapterKeepsTheAspectRatio)
{
    Ref<Node> picture = Scene::Root().Add("picture");
    picture->sprite = "square"; // 100 x 100
    struct
    {
        SpriteAdapter::EFillModel model;
        float size;
    } cases[] = {{SpriteAdapter::EFillModel::ShowAll, 1080},
                 {SpriteAdapter::EFillModel::Full, 2340},
                 {SpriteAdapter::EFillModel::WithWidth, 1080},
                 {SpriteAdapter::EFillModel::WithHeight, 2340},
                 {SpriteAdapter::EFillModel::Show90Percent, 1200}};
    picture->size = {50, 50};
    for (auto [model, size] : cases)
        for (int again = 0; again < 2; ++again)
        {
            SpriteAdapter::AdaptSpriteRender(*picture, model);
            EXPECT_FLOAT_EQ(picture->scale * 50, size);
        }
}

TEST_F(AdaptationTest, BackgroundCoversTheScreenAlsoAboveABanner)
{
    player.Wait(0.1f);
    ThisDevice().pixels = {2340, 1080};
    Ref<Node> page = App::UI->GetUIRoot()->AddTemplate("CoveredPage"), background = page->Child("background");
    for (float banner : {0.f, 300.f})
    {
        App::UI->ReserveBottom(banner);
        player.Wait(0.1f);
        const Rect area = background->WorldArea(), screen = Scene::Root().Area();
        EXPECT_LE(area.min.x, screen.min.x + 0.01f) << banner;
        // The bottom only has to reach down to the banner's upper edge, while the other three
        // sides have to reach the screen's.
        EXPECT_LE(area.min.y, screen.min.y + banner) << banner;
        EXPECT_GE(area.max.x, screen.max.x - 0.01f) << banner;
        EXPECT_GE(area.max.y, screen.max.y - 0.01f) << banner;
    }
}

TEST_F(AdaptationTest, ReverseRootMirrorsForRightToLeftLanguages)
{
    EXPECT_FALSE(Scene::Root().AddTemplate("MirroredScreen")->mirrored);
    EXPECT_EQ(FixRTL({300, 5}), (Vec2{300, 5}));

    // Comes before the template is added again; the screen made above stays as it was.
    App::Localization->ChangeLanguage("ar");
    Ref<Node> screen = Scene::Root().AddTemplate("MirroredScreen");
    EXPECT_TRUE(screen->mirrored);
    EXPECT_TRUE(screen->Child("kept")->mirrored); // mirrored within a mirrored screen: not at all
    EXPECT_TRUE(screen->Child("added")->mirrored);
    // The copy of a mirrored node must not be turned a second time, which would undo it.
    EXPECT_TRUE(screen->Child("added")->Copy()->mirrored);
    EXPECT_FALSE(screen->Child("part")->mirrored);
    EXPECT_TRUE(screen->Child("part/button")->mirrored);
    EXPECT_EQ(FixRTL({300, 5}), (Vec2{-300, 5}));

    // The screen is already reversed, so this changes nothing. One Revert is then enough to undo
    // it, for the nested root as well.
    screen->Get<ReverseRoot>()->Reverse();
    EXPECT_TRUE(screen->mirrored);
    screen->Get<ReverseRoot>()->Revert();
    EXPECT_FALSE(screen->mirrored);
    EXPECT_FALSE(screen->Child("kept")->mirrored);
}

} // namespace
} // namespace game
