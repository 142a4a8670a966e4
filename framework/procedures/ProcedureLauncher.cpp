#include "framework/procedures/ProcedureLauncher.h"

#include "engine/host/Log.h"
#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "framework/core/LogKit.h"
#include "framework/events/Define.h"
#include "framework/events/EventKit.h"
#include "framework/procedures/ProcedureGame.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/ResKit.h"

namespace game
{

void ProcedureLauncher::OnEnter()
{
    App::Event->DispatchEvent(Define::Event::EnterLauncherProcedure);
    InitAsync();
}

Task ProcedureLauncher::InitAsync()
{
    Log::Info("=========== KIVO UTILS INIT ============");
    const GameSetting& setting = GameSettingData::Setting();
    std::string packageName = setting.defaultPackageName;
    const BuiltinPackageElement* package = setting.GetDefaultPackageElement(packageName);
    if (!package)
        throw std::runtime_error("GameSetting.json has no package '" + packageName + "'");

    long long start = Clock::UnixMs();
    switch (package->playMode)
    {
    case PlayMode::Simulation:
        co_await App::Res->InitSimulatePackage(packageName);
        break;
    case PlayMode::Offline:
        co_await App::Res->InitOfflinePackage(packageName);
        break;
    default:
        LogKit::E("暂不支持...");
        co_return;
    }
    LogKit::I(Format("初始化完成，耗时：{0}ms", Clock::UnixMs() - start));

    App::Res->SetDefaultPackage(App::Res->TryGetPackage(packageName));
    App::Event->DispatchEvent(Define::Event::ExitLauncherProcedure);
    App::ChangeProcedure<ProcedureGame>();
}

} // namespace game
