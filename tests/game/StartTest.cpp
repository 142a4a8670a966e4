/*
 * Checks what a player sees after the program starts: the tutorial or the menu, a full background,
 * and a working game without a usable SDK. Several tests change the device, the assets or the
 * launch arguments after creating the player but before the first frame, as the start continues
 * only when frames run.
 */
#include "GamePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/App.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/player/PlayerData.h"
#include "sdk/core/start/LaunchArgsService.h"

namespace game
{
namespace
{

TEST(StartTest, NewPlayersGetTheTutorial)
{
    GamePlayer player(GamePlayer::Knows::Nothing);
    player.Wait(2);
    EXPECT_TRUE(GuideLogic::Instance().IsGuideActive());
}

TEST(StartTest, OtherPlayersGetTheMenu)
{
    GamePlayer player;
    player.Wait(0.5f);
    EXPECT_TRUE(player.Sees("btn_new_game"));
    // No game may exist until the player asks for one.
    EXPECT_FALSE(GameLogic::Instance().InGameData);
}

// The game chooses the size of its canvas only when its first component starts.
TEST(StartTest, PondCoversTheScreenFromTheFirstFrameOn)
{
    GamePlayer player;
    for (Vec2 pixels : {Vec2{720, 1280}, {2048, 1536}})
    {
        // The device is shared and keeps the canvas settings of the previous start, so they are
        // reset by hand. The two sizes are a portrait phone and a wider landscape screen.
        Device& device = ThisDevice();
        device.pixels = pixels;
        device.design = {1080, 2340}; // as in a new process
        device.matchesHeight = false;
        player.Restart();
        for (int frame = 0; frame < 6; ++frame)
        {
            const Vec2 pond = Scene::Root().Child("UIRoot/Image")->WorldArea().Size();
            const Vec2 screen = device.CanvasSize();
            // Allows one unit of rounding.
            EXPECT_TRUE(pond.x >= screen.x - 1 && pond.y >= screen.y - 1) << pixels.x << " " << frame;
            player.Wait(0.01f);
        }
    }
}

TEST(StartTest, StartsWithoutTheSdk)
{
    GamePlayer player;
    TemporaryFolder folder;
    // This isn't JSON, and the folder added last takes precedence over the game's own assets, so
    // the SDK can't read its settings.
    Files::Write(folder.path + "/Resources/AppSpec.json", "nothing");
    Assets::AddFolder(folder.path);
    player.Wait(0.5f);
    EXPECT_TRUE(player.Sees("btn_new_game"));
    EXPECT_FALSE(player.Errors().empty());
    // Props still have a price when the SDK gives no configuration.
    EXPECT_EQ(PlayerData::Instance().HintProp.CoinPrice(), 150);
}

TEST(StartTest, SdkOnlyModeShowsAdsWithoutTheGame)
{
    GamePlayer player;
    sdk::LaunchArgsService::Bundle() = {
        {"kivo_debug", "true"}, {"kivo_enable_mock", "true"}, {"kivo_sdk_only", "true"}};
    player.Wait(3);
    EXPECT_TRUE(player.Sees("banner"));
    EXPECT_FALSE(player.Sees("btn_new_game"));
    // Not every press has to bring a full-screen ad, so it tries up to 8 times with 3 seconds
    // after each, and stops at the first one.
    for (int presses = 0; presses < 8 && !player.Sees("full_screen_ad"); ++presses)
    {
        player.Tap("AdTestButton");
        player.Wait(3);
    }
    EXPECT_EQ(player.Read("txt_name"), "Interstitial · level_start");
}

// Creates every template: a wrong member, a missing node or an unknown component fails the test.
TEST(TemplatesTest, AllTemplatesCanBeCreated)
{
    GamePlayer player;
    player.Wait(0.5f);
    for (const std::string& path : AllTemplates())
        Scene::Root().AddTemplate(path)->Destroy();
}

} // namespace
} // namespace game
