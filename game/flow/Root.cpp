#include "game/flow/Root.h"

#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/CoinLogic.h"
#include "game/flow/GameLogic.h"
#include "game/screens/InitLoadingView.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"

namespace game
{

void Root::OnStart()
{
    ProcessCanvasScaler();
    ThisDevice().resized.Calls(this, &Root::ProcessCanvasScaler);

    LogKit::I("Game Start...");
    ThisDevice().staysAwake = true;
    App::Audio->PlaySound("Assets/QNGame/Bundles/Audio/Music/main_bgm.ogg", SoundType::BGM, true);
    Utility::UIButton::BtnClickPreCallback = [](Utility::BtnSoundType sound,
                                                Utility::BtnVibrationType vibration) {
        if (sound == Utility::BtnSoundType::NormalClick)
            AudioManager::PlaySoundByName("btn_click");
        VibrationManager::PlayVibration(vibration);
    };
    CoinLogic::TryGrantInitialCoin();
    StartGame();
}

// Goes on with the game that was left.
Task Root::StartGame()
{
    co_await App::UI->OpenAsync<InitLoadingView>();
    GameLogic& logic = GameLogic::Instance();
    if (logic.HasSavedGame(ENumGameStyle::Classic))
        logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Continue, EStartPath::Continue);
    else
        logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
}

// A tablet shows more of the pond at the sides, a long phone more of it above and below.
void Root::ProcessCanvasScaler()
{
    Device& device = ThisDevice();
    device.matchesHeight = device.pixels.x / device.pixels.y >= device.design.x / device.design.y;
}

} // namespace game
