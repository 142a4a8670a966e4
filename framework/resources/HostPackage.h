#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "framework/core/Names.h"
#include "framework/resources/PackageManifest.h"
#include "framework/resources/RemoteServices.h"

namespace sdk
{
struct Download;
}

namespace game
{

struct PackageProgress
{
    int totalCount = 0, downloadedCount = 0; // files
    long long totalBytes = 0, downloadedBytes = 0;

    float Part() const { return totalBytes > 0 ? float(downloadedBytes) / float(totalBytes) : 1; }
};

// The files of a package that a content server keeps up to date. The server has, under the addresses of
// RemoteServices:
//     Pond.version     the name of the latest version, "12"
//     Pond_12.json     the manifest of that version: a PackageManifest
//     ...              its files, scrambled by EncryptoHTXOR with the keys of GameSetting
// The build can bring a version, too: its manifest and files lie in the folder StreamingAssets/Pond, and
// BuildinFileManifest lists the files. The device has, in the folder Pond of ResKit::GetDefaultSandboxRoot():
//     manifest.json    of the version in use
//     versions/12/     its assets at their paths
// A new version takes the place of the old one when manifest.json is written, after all of its assets.
//
// Tasks throw what went wrong. StopTasks cancels what is under way.
class HostPackage : public Service
{
public:
    explicit HostPackage(RemoteServices services);

    RemoteServices remoteServices;

    int filesAtOnce = 10;
    int furtherAttempts = 3; // for each file
    float timeout = 60;      // seconds without an answer

    // Finds the version that is on the device, or else the one that the build brings.
    Task Init();
    Task initialization; // the call of Init

    const std::string& GetPackageVersion() const { return _manifest.version; } // empty: there is none yet
    std::vector<PackageFile> MissingFiles() const;

    // The latest version, as the server says. With the time in the address no server on the way answers from
    // memory.
    Later<std::string> UpdatePackageVersion(bool appendTimeTicks);

    // From now on this is the package's version. Assets that are the same as before, or come with the build,
    // need no download; without missing files the version is in use at once.
    Task UpdatePackageManifest(std::string version);

    // Fetches the missing files. Then the version is in use.
    Task Download(std::function<void(const PackageProgress&)> onProgress = {});

    Task ClearUnusedCacheFiles(); // other versions, and what is left of broken downloads

private:
    struct Loading;

    std::string FolderOf(const std::string& version) const { return _folder + "/versions/" + version; }
    std::string UrlOf(const std::string& name, int attempt) const;
    Task Get(std::shared_ptr<sdk::Download> download);
    Later<std::string> GetText(std::string name, std::string query);
    Task TakeOver(PackageManifest next);
    Task UseWhenComplete();
    Task DownloadWaiting(std::shared_ptr<Loading> loading);
    Later<std::string> ErrorOfDownload(PackageFile file, std::shared_ptr<Loading> loading);

    const std::string _folder;
    PackageManifest _manifest;
};

} // namespace game
