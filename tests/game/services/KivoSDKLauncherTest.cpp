/*
 * Starts the SDK through KivoSDKLauncher as the game does and checks what it offers:
 * configuration, analytics, texts and assets. The fixture initializes it in its constructor; the
 * attribution test does so by itself, because its fake service has to be registered first. Results
 * are read through the SDK's own access points or from the log on disk.
 */
#include "game/services/launcher/KivoSDKLauncher.h"

#include "GamePlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "kit/FakeAttributionSdk.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/uikit/KivoApp.h"

namespace game
{

namespace
{
struct KivoSDKLauncherTest : testing::Test
{
    GamePlayer player;

    KivoSDKLauncherTest() { KivoSDKLauncher::Initialize(); }
};
} // namespace

// No frame passes before the checks, as the launcher must not delay the game.
TEST_F(KivoSDKLauncherTest, ConfigIsAvailableInTheFirstFrame)
{
    EXPECT_TRUE(sdk::KivoSdk::ObservableInitialized().Get());
    EXPECT_EQ(sdk::KivoSdk::Deployment().LogFileCount, 7);
    auto config = [](const char* key) { return sdk::RemoteConfigManager::Instance().GetString(key, ""); };
    EXPECT_EQ(config("endless_reward_config"), R"({"easy":10,"normal":15,"hard":20,"growth_number":0.2})");
    EXPECT_EQ(config("ios_review_version"), "false");
    // Only the beginning is compared, up to the folder of the level configuration; the rest of the
    // value is left open.
    std::string prefix = R"({"enable":true,"prefix":")" + sdk::KivoSdk::Details().DefaultCdnPrefix;
    EXPECT_TRUE(config("level_config").starts_with(prefix + "/Config/LevelConfig/"))
        << config("level_config");
}

TEST(AttributionTest, GetsOnlySelectedLevelEvents)
{
    GamePlayer player;
    // Has to come before Initialize(), so that the SDK finds the fake one when it starts. The
    // fixture above would be too late for that.
    sdk::PlatformServices::Register<sdk::IAttributionSdk>(std::make_shared<sdk::FakeAttributionSdk>());
    KivoSDKLauncher::Initialize();
    for (int level : {10, 12, 45, 60})
        sdk::KivoAnalytics::Instance().LogEvent("level_end_success_" + ToText(level));
    std::string lines = Files::Read(ThisDevice().dataFolder + "/logs/analytics.log").value_or("");
    // All four events are logged, but the mark Y is absent for level 12: that one does not go to
    // the attribution SDK.
    for (const char* event : {"<FMK--Y> level_end_success_10 ", "<FMK---> level_end_success_12 ",
                              "<FMK--Y> level_end_success_45 ", "<FMK--Y> level_end_success_60 "})
        EXPECT_TRUE(lines.find(event) != std::string::npos) << lines;
}

TEST_F(KivoSDKLauncherTest, SdkUsesTheTextsAndAssetsOfTheGame)
{
    sdk::ITranslator& translator = *sdk::KivoApp::Translator();
    EXPECT_EQ(translator.GetText("k_title_setting"), "Settings");
    EXPECT_EQ(translator.GetRegionCode(), "en");
    translator.SetRegionCode("pt-BR");
    EXPECT_EQ(translator.GetRegionCode(), "pt-BR");

    player.Wait(1); // until the assets are loaded
    sdk::IAssetLoader& loader = *sdk::KivoApp::AssetLoader();
    const std::string root = "Assets/QNGame/Bundles/Root/Root.prefab";
    // The loader hands back the path itself as the handle of a prefab. A sprite of an atlas
    // becomes the atlas path, a slash and its name, and a missing sprite becomes an empty text.
    EXPECT_EQ(loader.LoadGameObject(root), root);
    EXPECT_EQ(loader.LoadSprite("prop_slot", "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas"),
              "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_slot");
    EXPECT_EQ(loader.LoadSprite("Assets/none.png"), "");
}

} // namespace game
