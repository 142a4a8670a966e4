#pragma once

#include "engine/core/Signal.h"
#include "framework/core/Singleton.h"
#include "framework/resources/HostPackage.h"
#include <map>

namespace game
{

// Brings whole packages to the device.
class PackageDownloadMgr : public Singleton<PackageDownloadMgr>
{
public:
    // Of a package. Empty: the one that was last downloaded for that generation of the content. None: any.
    using Version = std::optional<std::string>;
    static std::string LastVersionOf(const std::string& generation); // empty: nothing was downloaded

    // Can the package be used, with all of its files?
    bool IsCachedPackage(const std::string& packageName, const std::string& generation,
                         const Version& version) const;

    // Gets the package ready. Unless that version is here with all of its files, it becomes the latest one of
    // the content server. Throws what went wrong, after onFail. The progress goes from 0 to 1.
    Task DownLoadPackage(std::string packageName, std::string generation, Version version,
                         std::function<void()> onSuccess = {}, std::function<void()> onFail = {},
                         std::function<void(float)> onProgress = {});

    // Gets the latest version in any case. When the package is on its way already, this is the end of the
    // earlier call, whatever generation it has asked for.
    Task DownLoadPackage(const std::string& packageName, const std::string& generation,
                         std::function<void(const PackageProgress&)> onProgress = {});

    void AbortDownload(const std::string& packageName); // fails
    void AbortAllDownload();

private:
    struct Operation
    {
        std::string generation;
        Task running;
        Signal<PackageProgress> progressed;
    };

    Later<std::shared_ptr<HostPackage>> Initialized(std::string packageName, std::string generation);
    Task Complete(std::string packageName, std::string generation, Version version,
                  std::function<void(float)> onProgress);
    Task Run(std::string packageName, std::shared_ptr<Operation> operation);

    std::map<std::string, std::shared_ptr<Operation>> _downloadOperations; // by package
};

} // namespace game
