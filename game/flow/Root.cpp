#include "game/flow/Root.h"

#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/screens/InitLoadingView.h"

namespace game
{

void Root::OnStart()
{
    LogKit::I("Game Start...");
    App::Audio->PlaySound("Assets/QNGame/Bundles/Audio/Music/main_bgm.ogg", SoundType::BGM, true);
    App::UI->OpenAsync<InitLoadingView>();
}

} // namespace game
