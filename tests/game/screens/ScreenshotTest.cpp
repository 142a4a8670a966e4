/*
 * Checks the scaling and blurring of pictures on a few pixels whose results can be worked out by
 * hand, then the capture of the running scene. The scene tests share one node that covers the
 * screen, and they change its color around a capture: the color found in the picture tells at
 * which moment it was taken.
 */
#include "game/screens/common/ScreenshotManager.h"
#include "game/screens/common/UIScreenshotBackground.h"

#include "GamePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"

namespace game
{
namespace
{

using Pixels = std::vector<uint32_t>;

TEST(PixelsTest, ScalingInterpolates)
{
    const Picture source{4, 2, {0, 10, 20, 30, 0x100000, 0x10000A, 0x100014, 0x10001E}};
    // Halving reads columns 0 and 2 of row 0, hence 0 and 20. Doubling reads at steps of 0.5, so 5
    // lies between 0 and 10; the last column would be at 3.5 and repeats the edge value 30.
    EXPECT_EQ(ScreenshotManager::ScaleTexture(source, 2, 1).pixels, (Pixels{0, 20}));
    EXPECT_EQ(ScreenshotManager::ScaleTexture(source, 8, 2).pixels,
              (Pixels{0, 5, 10, 15, 20, 25, 30, 30, 0x100000, 0x100005, 0x10000A, 0x10000F, 0x100014,
                      0x100019, 0x10001E, 0x10001E}));
    EXPECT_EQ(ScreenshotManager::ScaleTexture({1, 1, {0xABCDEF}}, 1, 3).pixels, Pixels(3, 0xABCDEF));
}

TEST(PixelsTest, BlurAveragesNeighborsAndRepeatsEdges)
{
    const Picture dot{3, 3, {0, 0, 0, 0, 0x0900FF, 0, 0, 0, 0}};
    // Each window of 3 x 3 holds the dot once, edges included, and averages the channels apart:
    // 0x09 / 9 = 1 and 0xFF / 9 = 28 = 0x1C.
    EXPECT_EQ(UIScreenshotBackground::ApplyBlur(dot, 1).pixels, Pixels(9, 0x01001C));
    EXPECT_EQ(UIScreenshotBackground::ApplyBlur(dot, 0).pixels, dot.pixels);
    const Picture edge{3, 1, {90, 0, 0}};
    // The left pixel counts twice beyond the edge: (90 + 90 + 0) / 3 = 60, then 90 / 3 = 30, then
    // 0.
    EXPECT_EQ(UIScreenshotBackground::ApplyBlur(edge, 1).pixels, (Pixels{60, 30, 0}));
    // The radius may exceed the picture.
    EXPECT_EQ(UIScreenshotBackground::ApplyBlur({2, 2, Pixels(4, 0xFFFFFF)}, 9).pixels, Pixels(4, 0xFFFFFF));
}

struct ScreenshotTest : testing::Test
{
    GamePlayer player;
    Ref<Node> screen = Scene::Root().Add("screen");

    ScreenshotTest()
    {
        screen->sprite = "white";
        screen->color = {1, 0, 0};
        screen->size = {4000, 4000};
        screen->layer = "BaseLayer";
        // Keeps the node in front of the game's own screens, so that pixel 0 has its color.
        screen->order = 100'000;
    }
};

TEST_F(ScreenshotTest, ScreenshotShowsTheEndOfItsFrameAndIsSaved)
{
    Future<Picture> quarter = ScreenshotManager::CaptureScreenshot(4);
    Future<std::string> saved = ScreenshotManager::CaptureAndSaveScreenshot("shot");
    // Changed after both requests: a picture taken within the call would be red instead of blue.
    screen->color = {0, 0, 1};
    player.Wait(0.1f);
    // A quarter of 1080 x 2340.
    EXPECT_EQ(quarter.Result()->width, 270);
    EXPECT_EQ(quarter.Result()->height, 585);
    EXPECT_EQ(quarter.Result()->pixels[0] & 0xFFFFFF, 0x0000FF);

    std::string folder = ThisDevice().dataFolder + "/Screenshots/", path = saved.Result().value();
    ASSERT_EQ(Files::List(folder).size(), 1);
    EXPECT_EQ(path, folder + Files::List(folder)[0]);
    // Compares only the length, as the time in the name differs from run to run.
    EXPECT_EQ(path.size(), (folder + "shot_20261219_153005.png").size());
    EXPECT_EQ(Files::Read(path)->substr(1, 3), "PNG");
}

TEST_F(ScreenshotTest, BlurredBackgroundIsBehindItsLayer)
{
    SetBlurBackground(false, UILayer::PopupLayer);
    EXPECT_FALSE(Scene::Root().FindChild("_backgroundImage"));
    for (Color color : {Color{1, 0, 0}, Color{0, 0, 1}})
    {
        screen->color = color;
        SetBlurBackground(true, UILayer::PopupLayer);
        // The background must already hold the previous color here; a later capture would show
        // green. The second round also proves that a new picture replaces the red one.
        screen->color = {0, 1, 0};
        Ref<Node> image = Scene::Root().Child("_backgroundImage");
        EXPECT_EQ(Assets::SizeOf(image->sprite), (Vec2{270, 585}));
        uint32_t seen = TakeScreenshot(100, 200).pixels[0] & 0xFFFFFF;
        EXPECT_EQ(seen, color.r == 1 ? 0xFF0000 : 0x0000FF);
    }
    SetBlurBackground(false, UILayer::PopupLayer);
    EXPECT_EQ(TakeScreenshot(100, 200).pixels[0] & 0xFFFFFF, 0x00FF00);
}

TEST_F(ScreenshotTest, BackgroundCanBeShownAgainAfterFadingOut)
{
    Assets::AddFolder("templates");
    Ref<Node> image = Scene::Root().AddTemplate("FadingBackground");
    Ref<UIScreenshotBackground> background = image->Get<UIScreenshotBackground>();
    background->CaptureAndSetBackground();
    background->ClearBackground();
    player.Wait(0.5f);
    EXPECT_GT(image->alpha, 0);
    EXPECT_NE(image->sprite, "");
    // The fade that still runs must be given up, or its end would remove the new picture within
    // the next 2 s.
    background->CaptureAndSetBackground(); // while the previous one fades out
    player.Wait(2);
    EXPECT_EQ(image->alpha, 1);
    EXPECT_NE(image->sprite, "");
    background->ClearBackground();
    player.Wait(2);
    EXPECT_EQ(image->sprite, "");
    background->CaptureAndSetBackground();
    EXPECT_EQ(image->alpha, 1);
}

} // namespace
} // namespace game
