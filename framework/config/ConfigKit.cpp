/*
 * Brings the config package onto the device and reads the text of its tables. LoadPackage settles
 * on a version, then waits for the download queue. LoadText serves LoadConfig, which parses the
 * text into a table object, and Find looks up the rows for GetItem.
 */
#include "framework/config/ConfigKit.h"

#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/downloads/DownLoadTaskQueueMgr.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/ResKit.h"

namespace game
{

const TableItemBase* TableBase::Find(int id) const
{
    if (auto found = _dataDic.find(id); found != _dataDic.end())
        return found->second.get();
    LogKit::E(Format("不存在该id：id = {0},table = {1}", id, name));
    return nullptr;
}

// The parameters are taken by value because the coroutine still uses them after it has been
// suspended.
Task ConfigKit::LoadPackage(std::string packageName, std::string generation,
                            std::function<void()> successCallback, std::function<void()> failCallback,
                            std::function<void(float)> progressCallback)
{
    std::string version = PackageDownloadMgr::LastDownloadedVersion(packageName, generation);
    const BuiltinPackageElement* element = GameSettingData::Setting().GetDefaultPackageElement(packageName);
    if (element && element->playMode == PlayMode::Simulation)
    {
        co_await App::Res->InitSimulatePackage(PackageName);
        co_return;
    }
    // The built-in version counts only if nothing of this generation was downloaded before and the
    // built-in package belongs to the same generation.
    if (element && element->generation == generation && version.empty())
        version = element->packageVersion;

    // Bridges the queue's callbacks to co_await: either outcome resolves this future, and the
    // coroutine continues below.
    Future<bool> loaded;
    DownLoadTaskQueueMgr::Instance().StartDownload(
        packageName, generation, version, EDownloadTaskPriority::VeryHigh, [=](auto&) { loaded(true); },
        [=](auto&) { loaded(false); },
        [=](auto&, float progress) {
            if (progressCallback)
                progressCallback(progress);
        });
    if (!co_await loaded)
    {
        if (failCallback)
            failCallback();
        throw std::runtime_error("Fail");
    }
    // Set before successCallback runs, so that IsInitialized is already true inside it.
    _isInitialized = true;
    LogKit::I("加载成功");
    if (successCallback)
        successCallback();
}

Future<std::string> ConfigKit::LoadText(std::string path)
{
    const std::optional<std::string> text = co_await App::Res->LoadRawTextAsync(path, PackageName);
    if (!text)
        throw std::runtime_error("There is no table " + path);
    co_return *text;
}

} // namespace game
