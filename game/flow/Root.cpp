#include "game/flow/Root.h"

#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/screens/InitLoadingView.h"

namespace game
{

void Root::OnStart()
{
    ProcessCanvasScaler();
    ThisDevice().resized.Calls(this, &Root::ProcessCanvasScaler);

    LogKit::I("Game Start...");
    ThisDevice().staysAwake = true;
    App::Audio->PlaySound("Assets/QNGame/Bundles/Audio/Music/main_bgm.ogg", SoundType::BGM, true);
    App::UI->OpenAsync<InitLoadingView>();
}

// A tablet shows more of the pond at the sides, a long phone more of it above and below.
void Root::ProcessCanvasScaler()
{
    Device& device = ThisDevice();
    device.matchesHeight = device.pixels.x / device.pixels.y >= device.design.x / device.design.y;
}

} // namespace game
