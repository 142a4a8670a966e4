#include "game/flow/Root.h"

#include "engine/core/Scene.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/language/LocalizationKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/EventDefines.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/JourneyModel.h"
#include "game/flow/LaunchState.h"
#include "game/flow/player/CoinLogic.h"
#include "game/flow/player/IssueFixUtil.h"
#include "game/services/AudioManager.h"
#include "game/services/DebugLogic.h"
#include "game/services/StatisticsManager.h"
#include "game/services/VibrationManager.h"
#include "game/services/launcher/KivoSDKLauncher.h"
#include "sdk/core/consent/ConsentManager.h"

namespace game
{

void Root::OnStart()
{
    ProcessCanvasScaler();
    ThisDevice().resized.Calls(this, &Root::ProcessCanvasScaler);

    // Behind all screens, so that there is water while one goes and the next one comes.
    App::Event->AddEvent(EventDefines::OnBackgroundImageChange, this, [](int background) {
        Scene::Root().Child("UIRoot/Image")->Show();
        Scene::Root().Child("UIRoot/Bg_Journey")->FadeTo(background == 2, 0.3f);
    });
    StartGame();
}

// Where the kit's choice for a phone is not the best that the game has. All Chinese players read the
// traditional characters: there are no texts in the simplified ones.
void Root::ApplyStartupLanguageOverrides()
{
    if (ThisDevice().language.starts_with("hi")) // for which the kit has English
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
        LogKit::Exception(error); // the game does without
    }
    sdk::ConsentManager::Instance()
        .DispatchRequestConsents(); // the game asks, not the SDK: see EnabledCustomConsents
    LogKit::I("InitGameModule...");
    StatisticsManager::Init();
    CoinLogic::TryGrantInitialCoin();
    AudioManager::Init();
    JourneyModel::Instance().Init();
    ClassicLevelCatalogLogic::EnsureClassicDataAsync(ENumGameMode::Easy); // and looks for newer levels
    DebugLogic::Instance();                                               // follows its switch
    LogKit::I("InitGameModule...Finish...");
    Utility::UIButton::BtnClickPreCallback = [](Utility::BtnSoundType sound,
                                                Utility::BtnVibrationType vibration) {
        AudioManager::PlayButtonClickSound(sound);
        VibrationManager::PlayVibration(vibration);
    };
    App::LocalStorage->playerLeaves.Calls(this, &Root::EndPlayer);
    App::LocalStorage->playerChanged.Calls(this, &Root::BeginPlayer);
    StartGameProcedure();
}

// Their running game is saved, and no screen is left that could show or store anything of theirs later. A
// game that the player may not touch has saved itself, or is lost for good.
void Root::EndPlayer()
{
    GameLogic& logic = GameLogic::Instance();
    logic.EndGame(logic.IsGameActive ? EEndPath::OnlyExit : EEndPath::Success);
    App::UI->CloseAll();
}

// As at the start of the program.
void Root::BeginPlayer()
{
    StatisticsManager::Init();
    CoinLogic::TryGrantInitialCoin();
    App::Procedure->Destroy(); // so that the menu is entered anew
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

// A tablet shows more of the pond at the sides, a long phone more of it above and below.
void Root::ProcessCanvasScaler()
{
    Device& device = ThisDevice();
    device.matchesHeight = device.pixels.x / device.pixels.y >= device.design.x / device.design.y;
    LogKit::I(device.matchesHeight ? "Screen is wider than design, set Canvas Scaler to match Height."
                                   : "Screen is narrower than design, set Canvas Scaler to match Width.");
}

} // namespace game
