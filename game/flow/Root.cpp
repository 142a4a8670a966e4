#include "game/flow/Root.h"

#include "engine/core/Scene.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/language/LocalizationKit.h"
#include "game/flow/EventDefines.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/JourneyModel.h"
#include "game/flow/LaunchState.h"
#include "game/flow/player/CoinLogic.h"
#include "game/flow/player/IssueFixUtil.h"
#include "game/services/AudioManager.h"
#include "game/services/StatisticsManager.h"
#include "game/services/VibrationManager.h"
#include "game/services/launcher/KivoSDKLauncher.h"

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

// Where the kit's choice for a phone is not the best that the game has. All Chinese players read the traditional
// characters: there are no texts in the simplified ones.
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
    StatisticsManager::Init();
    CoinLogic::TryGrantInitialCoin();
    AudioManager::Init();
    JourneyModel::Instance().Init();
    Utility::UIButton::BtnClickPreCallback = [](Utility::BtnSoundType sound,
                                                Utility::BtnVibrationType vibration) {
        AudioManager::PlayButtonClickSound(sound);
        VibrationManager::PlayVibration(vibration);
    };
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
}

} // namespace game
