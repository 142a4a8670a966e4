#include "framework/downloads/PackageDownloadMgr.h"

#include "engine/tasks/Finally.h"
#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/ResKit.h"
#include "framework/storage/LocalStorageKit.h"

namespace game
{

static constexpr const char* GENERATION_TO_VARNEX = "GENERATION_TO_VARNEX";

std::string PackageDownloadMgr::LastDownloadedVersion(const std::string& packageName,
                                                      const std::string& generation)
{
    if (generation.empty())
        return ""; // downloads always have one
    // The manifest has only the last generation, and none if an old version of the game has written it. The
    // stored version may be that of another package.
    const PackageManifest installed = HostPackage::Installed(packageName);
    if (installed.generation == "") // it shipped
        return "";
    const std::string stored = App::LocalStorage->GetData(GENERATION_TO_VARNEX + generation, "");
    return installed.generation == generation || installed.version == stored ? installed.version : "";
}

bool PackageDownloadMgr::IsCachedPackage(const std::string& packageName, const std::string& generation,
                                         const Version& version) const
{
    const ResourcePackage* package = App::Res->TryGetPackage(packageName);
    if (!package || (package->host && !package->host->IsInitialized()))
        return false;
    return package->IsAllCache(version == "" ? LastDownloadedVersion(packageName, generation) : version);
}

// ---------------------------------------------------------------- initialization

Task PackageDownloadMgr::DownLoadPackage(std::string packageName, std::string generation, Version version,
                                         std::function<void()> onSuccess, std::function<void()> onFail,
                                         std::function<void(float)> onProgress)
{
    std::exception_ptr error;
    try
    {
        co_await Complete(packageName, generation, version, onProgress);
    }
    catch (...)
    {
        error = std::current_exception();
    }
    if (const std::function<void()>& callback = error ? onFail : onSuccess)
        callback();
    if (error)
        std::rethrow_exception(error);
}

Task PackageDownloadMgr::Complete(std::string packageName, std::string generation, Version version,
                                  std::function<void(float)> onProgress)
{
    auto tell = [onProgress](const PackageProgress& progress) {
        if (onProgress)
            onProgress(progress.Part());
    };
    const BuiltinPackageElement* element = GameSettingData::Setting().GetDefaultPackageElement(packageName);
    if (element && element->playMode == PlayMode::Simulation)
    {
        co_await App::Res->InitSimulatePackage(packageName);
        tell({});
        co_return;
    }
    if (generation.empty())
        throw std::runtime_error("generation is null");
    if (version == "")
        version = LastDownloadedVersion(packageName, generation);
    LogKit::I("获取本地版本号：" + version.value_or("") + ", " + generation + ", " + packageName);

    const int aborts = _abortCounts[packageName];
    co_await Initialized(packageName, generation);
    if (App::Res->TryGetPackage(packageName)->IsAllCache(version))
        co_return;
    if (_abortCounts[packageName] != aborts) // AbortDownload was called during the initialization
        throw std::runtime_error("Fail");
    Task operation = DownLoadPackage(packageName, generation, tell);
    co_await operation.Over();
    if (!operation.Done())
        throw std::runtime_error("Fail"); // stopped by AbortDownload
}

Future<std::shared_ptr<HostPackage>> PackageDownloadMgr::Initialized(std::string packageName,
                                                                     std::string generation)
{
    co_await App::Res->InitHostPackage(packageName, generation);
    const ResourcePackage* package = App::Res->TryGetPackage(packageName);
    if (!package || !package->host)
        throw std::runtime_error("The package " + packageName + " has no content server");
    co_return package->host;
}

// ---------------------------------------------------------------- downloading the latest version

Task PackageDownloadMgr::DownLoadPackage(const std::string& packageName, const std::string& generation,
                                         std::function<void(const PackageProgress&)> onProgress)
{
    std::shared_ptr<Operation>& known = _downloadOperations[packageName];
    std::shared_ptr<Operation> operation = known ? known : std::make_shared<Operation>(generation);
    if (onProgress)
        operation->progressed.Connect(this, std::move(onProgress));
    if (known)
        LogKit::E("已经存在下载任务：packageName" + packageName + ", downloading version" +
                  known->generation + ", new version" + generation);
    else
    {
        known = operation;
        operation->running = Run(packageName, operation);
    }
    return operation->running;
}

Task PackageDownloadMgr::Run(std::string packageName, std::shared_ptr<Operation> operation)
{
    Finally forget([=, this] { // not by name: after an abort, that may be a newer operation
        std::erase_if(_downloadOperations, [&](const auto& entry) { return entry.second == operation; });
    });
    const std::string generation = operation->generation;
    auto package = co_await Initialized(packageName, generation);
    Finally cancel([package] { package->StopTasks(); });

    LogKit::I("更新Package Version...");
    package->remoteServices.generation = generation;
    const std::string version = co_await package->UpdatePackageVersion(false);
    LogKit::I("更新资源清单...");
    co_await package->UpdatePackageManifest(version);
    LogKit::I("创建补丁下载器...");
    const size_t count = package->MissingFiles().size();
    if (count == 0)
        LogKit::I("没有下载文件");
    else
    {
        LogKit::I(Format("需要下载的文件数量：{0}", count));
        LogKit::I("开始下载补丁文件...");
        co_await package->Download([operation](const PackageProgress& all) { operation->progressed(all); });
        LogKit::I("下载完成");
        co_await package->ClearUnusedCacheFiles();
    }
    LogKit::I("设置版本号：" + version + ", " + generation);
    App::LocalStorage->SetData(GENERATION_TO_VARNEX + generation, version);
}

void PackageDownloadMgr::AbortDownload(const std::string& packageName)
{
    ++_abortCounts[packageName];
    if (auto operation = _downloadOperations.extract(packageName))
        operation.mapped()->running.Stop();
}

void PackageDownloadMgr::AbortAllDownload()
{
    for (auto& [packageName, count] : _abortCounts)
        ++count;
    for (const auto& [packageName, operation] : std::exchange(_downloadOperations, {}))
        operation->running.Stop();
}

} // namespace game
