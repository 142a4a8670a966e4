#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "framework/core/UsingEngine.h"
#include "framework/resources/PackageManifest.h"
#include "framework/resources/RemoteServices.h"

namespace sdk
{
struct Download;
}

namespace game
{

struct BuiltinPackageElement;

struct PackageProgress
{
    int totalCount = 0, downloadedCount = 0; // number of files
    long long totalBytes = 0, downloadedBytes = 0;

    float Part() const { return totalBytes > 0 ? float(downloadedBytes) / float(totalBytes) : 1; }
};

// An asset package that is kept up to date by a content server: downloads, verifies and installs its
// versions. For a package named Pond, the server has these files in Bundles/Android/Pond/:
//     Pond.version     the name of the latest version, "12"; requested with "?generation=..", as each content
//                      generation can have its own
//     Pond_12.json     the manifest of that version: a PackageManifest
//     ...              its files, encrypted by EncryptoHTXOR with the keys of GameSetting
// A version can also ship with the build, and needs no server then: its manifest Pond_12.json and its files
// are in the folder StreamingAssets/Pond of the assets, BuildinFileManifest lists the files, and the
// builtinPackageList of GameSetting names the version. The device has, in the folder Pond of
// ResKit::GetDefaultSandboxRoot():
//     manifest.json    the manifest of the version in use
//     versions/12/     the assets of that version, decrypted, at their asset paths
// manifest.json is written after all assets of a new version, which makes that the version in use.
//
// A file whose size or hash differs from the manifest is not installed, but downloaded again. Tasks throw if
// they fail, and the version in use stays the same. StopTasks cancels running downloads.
class HostPackage : public Service
{
public:
    explicit HostPackage(RemoteServices services);

    RemoteServices remoteServices;

    int maxParallelDownloads = 10;
    int maxRetries = 3; // retries per file
    float timeout = 60; // seconds without any data received

    // Interrupted downloads of larger files are resumed, also after a restart. In bytes.
    static constexpr long long MinResumableSize = 1 << 20;

    // Loads the version installed on the device. If there is none, or if the build ships another one for this
    // generation and nothing was downloaded for it, installs the shipped version. Errors are only logged: the
    // package then stays as it is until it is downloaded. Later calls only wait for the first one.
    Task Init();
    bool IsInitialized() const { return _initialization && !_initialization->Running(); }

    static PackageManifest Installed(const std::string& packageName); // empty if there is none

    // The version in use: also while another one is downloaded, and after that has failed.
    const std::string& GetPackageVersion() const { return _inUse.version; } // empty if there is none yet
    bool IsComplete() const;                                                // false if files are missing
    // Returns a file of it, nullopt if it has no such file.
    std::optional<std::string> Read(const std::string& path) const;

    // Asks the server for its latest version. `appendTimeTicks` adds the time to the URL to bypass HTTP
    // caches on the way.
    Future<std::string> UpdatePackageVersion(bool appendTimeTicks);

    // Switches to this version. Unchanged assets are copied from the previous version, others from the build
    // if it has them. The version is in use at once if no file is missing after that, otherwise once
    // Download has completed. One that doesn't fit on the disk is an error, and leaves no files there.
    Task UpdatePackageManifest(std::string version);

    // Returns the files of that version that are missing or have the wrong size. Hashes are only checked before
    // saving.
    std::vector<PackageFile> MissingFiles() const { return MissingFilesOf(_manifest); }

    // Downloads the missing files and puts the version in use.
    Task Download(std::function<void(const PackageProgress&)> onProgress = {});

    Task ClearUnusedCacheFiles(); // deletes other versions and partial downloads; only logs errors

private:
    struct DownloadState;

    std::string FolderOf(const std::string& version) const { return _folder + "/versions/" + version; }
    std::string PartialFileOf(const std::string& version, const PackageFile& file) const
    {
        return _folder + "/partial/" + version + "/" + file.path;
    }
    std::vector<PackageFile> MissingFilesOf(const PackageManifest& manifest) const;
    Task Load();
    bool NeedsVersionOf(const BuiltinPackageElement& build) const;
    Task InstallShipped(std::string version);
    std::string UrlOf(const std::string& name, int attempt) const;
    Task Get(std::shared_ptr<sdk::Download> download);
    Future<std::string> GetText(std::string name, std::string query);
    Task CheckRoomFor(PackageManifest next);
    Task ApplyManifest(PackageManifest next);
    Task ActivateIfComplete();
    Task DownloadWorker(std::shared_ptr<DownloadState> state);
    Future<std::string> DownloadWithRetries(PackageFile file, std::shared_ptr<DownloadState> state);

    const std::string _folder;
    PackageManifest _manifest, _inUse; // they differ while a new version is downloaded
    std::optional<Task> _initialization;
};

} // namespace game
