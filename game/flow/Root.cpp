#include "game/flow/Root.h"

#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "framework/App.h"
#include "framework/adaptation/AdaptUtil.h"
#include "framework/core/LogKit.h"
#include "framework/language/LocalizationKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/IssueFixUtil.h"
#include "game/flow/JourneyModel.h"
#include "game/flow/LaunchState.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/debug/DebugLogic.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"
#include "game/services/launcher/KivoSDKLauncher.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/start/LaunchArgsService.h"

namespace game
{

void Root::OnStart()
{
    ProcessCanvasScaler();
    ThisDevice().resized.Connect(this, &Root::ProcessCanvasScaler);

    // The background images are behind all screens, so they stay visible while one screen replaces another.
    App::Event->AddEvent(EventDefines::OnBackgroundImageChange, this, [](int background) {
        Scene::Root().Child("UIRoot/Bg_Journey")->FadeTo(background == 2, 0.3f);
    });
    StartGame();
}

void Root::OnDestroy()
{
    Utility::UIButton::BtnClickPreCallback = {};
}

// Corrects the language that LocalizationKit has chosen for the device. All Chinese players get traditional
// characters: there are no texts in simplified ones.
void Root::ApplyStartupLanguageOverrides()
{
    if (ThisDevice().language.starts_with("hi")) // LocalizationKit falls back to English for Hindi
        App::Localization->ChangeLanguage(ILLanguage::Hindi);
    if (App::Localization->CurrentLanguage() != ILLanguage::Chinese)
        return;
    App::Localization->ChangeLanguage(ILLanguage::ChineseHK);
    LogKit::I("[QNGame] System simplified Chinese detected, use Traditional Chinese localization.");
}

Task Root::StartGame()
{
    ApplyStartupLanguageOverrides();
    LogKit::I("Game Start...");
    ThisDevice().staysAwake = true;
    co_await NextFrame();
    try
    {
        co_await KivoSDKLauncher::Initialize();
    }
    catch (const std::exception& error)
    {
        LogKit::Exception(error); // the game runs without the SDK
    }
    // The SDK doesn't ask by itself: see EnabledCustomConsents.
    sdk::ConsentManager::Instance().DispatchRequestConsents();
    if (sdk::LaunchArgsService::GetBool("kivo_sdk_only").value_or(false))
        co_return co_await StartSdkOnlyMode();
    LogKit::I("InitGameModule...");
    DEZIroReduvav::Instance(); // its constructor starts loading the banner
    StatisticsManager::Init();
    CoinLogic::TryGrantInitialCoin();
    AudioManager::Init();
    LogKit::I("VibrationManager Init...");
    JourneyModel::Instance().Init();
    ClassicLevelCatalogLogic::EnsureClassicDataAsync(ENumGameMode::Easy); // also checks for newer levels
    DebugLogic::Instance(); // its constructor observes PlayerData::CheatingEnabled
    LogKit::I("InitGameModule...Finish...");
    Utility::UIButton::BtnClickPreCallback = [](Utility::BtnSoundType sound,
                                                Utility::BtnVibrationType vibration) {
        AudioManager::PlayButtonClickSound(sound);
        VibrationManager::PlayVibration(vibration);
    };
    App::LocalStorage->beforeDataChange.Connect(this, &Root::OnPlayerLeaving);
    App::LocalStorage->afterDataChange.Connect(this, &Root::OnPlayerChanged);
    StartGameProcedure();
}

static Task TestInterstitialAd()
{
    StatisticsManager::UpdateBPlay(); // the first ads need some cleared stages
    co_await DEZIroReduvav::Instance().ShowInterstitialAd("level_start");
    LogKit::I("Test Show Interstitial Ad");
}

// Shows the banner and a button for interstitial ads, to test them without the game.
Task Root::StartSdkOnlyMode()
{
    LogKit::I("Start SDK-only mode...");
    sdk::AdsController& ads = DEZIroReduvav::Instance().Controller();
    const Ref<Node> button = Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/AdTestButton");
    Utility::UIButton::AddButtonListener(button, this, TestInterstitialAd);
    if (!co_await sdk::AdsManager::Instance().WaitAdsAvailable(30))
        co_return LogKit::W("Ads initialization timed out before banner request.");
    ads.BannerProcessResumed();
    LogKit::I("Banner request sent in SDK-only mode.");
}

// Called before LocalStorage switches to other data: another player's, or the copy from the server. Saves
// the running game and closes all screens, so that none can show or store the old data. A game that accepts
// no input was already saved or is lost.
void Root::OnPlayerLeaving()
{
    GameLogic& logic = GameLogic::Instance();
    logic.EndGame(logic.IsGameActive ? EEndPath::OnlyExit : EEndPath::Success);
    App::UI->CloseAll();
}

// Called after LocalStorage has switched to other data: repeats the part of the startup that uses it.
void Root::OnPlayerChanged()
{
    StatisticsManager::Init();
    CoinLogic::TryGrantInitialCoin();
    App::Procedure->Destroy(); // with the data that was set for the last player
    StartGameProcedure();
}

void Root::StartGameProcedure()
{
    LogKit::I("StartGameProcedure...");
    if (GuideLogic::Instance().IsGuideCompleted())
    {
        IssueFixUtil::OldPlayerDataFix();
        App::ChangeProcedure<LaunchState>();
    }
    else
    {
        IssueFixUtil::NewPlayerDataFix();
        GuideLogic::Instance().StartGuide();
    }
}

// Scales the canvas by height on screens that are wider than the design, else by width. The rest of the
// screen shows more of the background. On a tablet in landscape, whose height is the shorter side, the canvas
// has fewer units, so that everything is larger.
void Root::ProcessCanvasScaler()
{
    constexpr Vec2 Design{1080, 2340};
    constexpr float LandscapeHeight = 1950;
    Device& device = ThisDevice();
    device.matchesHeight = device.pixels.x / device.pixels.y >= Design.x / Design.y;
    const bool isLandscapeTablet = AdaptUtil::IsTablet() && !AdaptUtil::IsPortrait();
    device.design = {Design.x, isLandscapeTablet ? LandscapeHeight : Design.y};
    LogKit::I(device.matchesHeight ? "Screen is wider than design, set Canvas Scaler to match Height."
                                   : "Screen is narrower than design, set Canvas Scaler to match Width.");
    auto text = [](Vec2 size) { return Format("({0}, {1})", size.x, size.y); };
    const Vec2 canvas = device.CanvasSize();
    LogKit::I(
        Format("DesignMetrics created with design size: {0}, canvas size: {1}, wScale: {2}, hScale: {3} "
               "ScreenWidth: {4} ScreenHeight: {5}",
               text(device.design), text(canvas), canvas.x / device.design.x, canvas.y / device.design.y,
               device.pixels.x, device.pixels.y));
}

} // namespace game
