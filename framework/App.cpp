#include "framework/App.h"

#include "engine/host/Device.h"
#include "framework/audio/AudioKit.h"
#include "framework/config/ConfigKit.h"
#include "framework/core/LogKit.h"
#include "framework/events/EventKit.h"
#include "framework/language/LocalizationKit.h"
#include "framework/pools/PoolKit.h"
#include "framework/procedures/ProcedureLauncher.h"
#include "framework/resources/ResKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "framework/utility/MailKit.h"
#include "framework/web/HttpKit.h"

namespace game
{

// Runs when the program ends, after the scene. Saves first: components may have stored values in OnDestroy.
static void DeleteKits()
{
    App::LocalStorage->Destroy();
    auto forget = [](auto*&... kits) { (delete std::exchange(kits, nullptr), ...); };
    forget(App::Mail, App::Localization, App::Http, App::UI, App::Audio, App::Config, App::Res, App::Event,
           App::Pool, App::Procedure, App::LocalStorage);
}

App::App()
{
    Instance = this;
    LogKit::SetLogger(std::make_shared<DefaultLogger>());
    LocalStorage = new LocalStorageKit;
    // Registered after Preferences, which LocalStorageKit has created, so it runs before they are destroyed.
    AtSceneEnd(DeleteKits);
    Procedure = new Fsm<App>(*this);
    Pool = new PoolKit;
    Event = new EventKit;
    Res = new ResKit;
    Config = new ConfigKit;
    Audio = new AudioKit;
    Audio->Init();
    UI = new UIKit;
    Http = new HttpKit;
    Localization = new LocalizationKit("Assets/" + startUpAppName + "/Bundles/Texts");
    Localization->InitGameLanguage();
    Mail = new MailKit;

    ThisDevice().paused.Connect(this, [](bool pause) { LocalStorage->OnApplicationPause(pause); });
    ChangeProcedure<ProcedureLauncher>();
}

// App is on the first node of the scene, so this runs before the OnFrame of all screens.
void App::OnFrame(float)
{
    LogKit::Guard([] { Audio->Update(); });
    LogKit::Guard([] { Procedure->Update(); });
    LogKit::Guard([] { Event->Update(); });
    LogKit::Guard([] { UI->Update(); });
}

void App::OnDestroy()
{
    LogKit::Guard([] { Audio->Destroy(); });
    LogKit::Guard([] { Pool->Destroy(); });
    LogKit::Guard([] { LocalStorage->Destroy(); });
    LogKit::Guard([] { Procedure->Destroy(); });
    LogKit::Guard([] { Config->Destroy(); });
    LogKit::Guard([] { Res->Destroy(); });
}

} // namespace game
