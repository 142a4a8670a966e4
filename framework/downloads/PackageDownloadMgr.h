#pragma once

#include "engine/tasks/Signal.h"
#include "framework/core/Singleton.h"
#include "framework/resources/HostPackage.h"
#include <map>

namespace game
{

// Downloads asset packages from the content server, which has a latest version for each content generation.
// A generation is any name that the app chooses; "" is an error.
// Callbacks also come after their screen has closed: they must capture objects as Refs, never `this`.
class PackageDownloadMgr : public Singleton<PackageDownloadMgr>
{
public:
    // A package version. "" means the one last downloaded for that content generation, nullopt means any.
    using Version = std::optional<std::string>;
    // Returns the version on the device if it was downloaded for that generation, otherwise an empty string.
    static std::string LastDownloadedVersion(const std::string& packageName, const std::string& generation);

    // Returns true if the package is initialized and all files of that version are on the device.
    bool IsCachedPackage(const std::string& packageName, const std::string& generation,
                         const Version& version) const;

    // Initializes the package. If that version is not complete on the device, downloads the latest one from
    // the content server. On failure, onFail is called and the task throws. The progress goes from 0 to 1.
    Task DownLoadPackage(std::string packageName, std::string generation, Version version,
                         std::function<void()> onSuccess = {}, std::function<void()> onFail = {},
                         std::function<void(float)> onProgress = {});

    // Updates the package to the latest version. If it is already being downloaded, returns the task of that
    // download, even if it is for another generation.
    Task DownLoadPackage(const std::string& packageName, const std::string& generation,
                         std::function<void(const PackageProgress&)> onProgress = {});

    // Stops the download. DownLoadPackage with a `version` then throws; the other one's task is stopped.
    void AbortDownload(const std::string& packageName);
    void AbortAllDownload();

private:
    struct Operation
    {
        std::string generation;
        Task running;
        Signal<PackageProgress> progressed;
    };

    Future<std::shared_ptr<HostPackage>> Initialized(std::string packageName, std::string generation);
    Task Complete(std::string packageName, std::string generation, Version version,
                  std::function<void(float)> onProgress);
    Task Run(std::string packageName, std::shared_ptr<Operation> operation);

    std::map<std::string, std::shared_ptr<Operation>> _downloadOperations; // by package name
    std::map<std::string, int> _abortCounts;                               // by package name
};

} // namespace game
