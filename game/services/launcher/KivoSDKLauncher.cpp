#include "game/services/launcher/KivoSDKLauncher.h"

#include "game/services/launcher/QNAssetLoader.h"
#include "game/services/launcher/QNGameProtocol.h"
#include "game/services/launcher/QNGameRoot.h"
#include "game/services/launcher/QNGameTranslator.h"
#include "sdk/core/start/KivoSdk.h"

namespace game
{

engine::Task KivoSDKLauncher::Initialize()
{
    // First, as the UI kit also needs the texts if the SDK can't start.
    sdk::KivoApp::Init(std::make_unique<QNGameTranslator>(), std::make_unique<QNAssetLoader>());
    sdk::AppSpec spec = sdk::KivoSpecFactory::Create("main").value();
    co_await sdk::KivoSdk::Initialize(
        {spec, std::make_shared<QNGameProtocol>(), std::make_shared<QNGameRoot>()});
}

} // namespace game
