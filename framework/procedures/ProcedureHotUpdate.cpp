#include "framework/procedures/ProcedureHotUpdate.h"

#include "engine/values/Format.h"
#include "framework/core/LogKit.h"
#include "framework/procedures/ProcedureGame.h"
#include "framework/resources/HostPackage.h"
#include "framework/resources/ResKit.h"

namespace game
{

void ProcedureHotUpdate::OnEnter()
{
    Update();
}

static Task Announce(std::string step)
{
    LogKit::E(step); // as an error, so that it is visible on a device
    co_await Seconds(1);
}

Task ProcedureHotUpdate::Update()
{
    const ResourcePackage* found = App::Res->GetPackage(args.packageName);
    if (!found || !found->host)
        throw std::runtime_error("The package " + args.packageName + " has no content server");
    const std::shared_ptr<HostPackage> package = found->host;

    co_await Announce("更新Package Version...");
    const std::string version = co_await package->UpdatePackageVersion(true);
    co_await Announce("更新资源清单...");
    co_await package->UpdatePackageManifest(version);
    co_await Announce("创建补丁下载器...");
    const size_t count = package->MissingFiles().size();
    if (count == 0)
        LogKit::E("没有下载文件");
    else
    {
        LogKit::I(Format("需要下载的文件数量：{0}", count));
        co_await Announce("开始下载补丁文件...");
        co_await package->Download();
        co_await package->ClearUnusedCacheFiles();
    }
    App::ChangeProcedure<ProcedureGame>();
}

} // namespace game
