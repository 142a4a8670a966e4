#include "framework/resources/HostPackage.h"

#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Finally.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "framework/core/LogKit.h"
#include "framework/downloads/PackageDownloadMgr.h"
#include "framework/resources/DecryptoHTXOR.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/ResKit.h"
#include "framework/resources/StreamingAssetsHelper.h"
#include "sdk/core/web/Download.h"
#include <algorithm>
#include <filesystem>

namespace game
{

HostPackage::HostPackage(RemoteServices services)
    : remoteServices(std::move(services)),
      _folder(ResKit::GetDefaultSandboxRoot() + "/" + CheckFileName(remoteServices.packageName))
{
}

// ---------------------------------------------------------------- files on the device

static std::string ReadShippedFile(const RemoteServices& package, const std::string& name)
{
    return Assets::Bytes("StreamingAssets/" + package.packageName + "/" + name);
}

static std::string ManifestOf(const std::string& packageName, const std::string& version)
{
    return packageName + "_" + CheckFileName(version) + ".json";
}

PackageManifest HostPackage::Installed(const std::string& packageName)
{
    const std::string file = ResKit::GetDefaultSandboxRoot() + "/" + packageName + "/manifest.json";
    try
    {
        if (std::optional<std::string> json = Files::Read(file))
            return ReadManifest(*json);
    }
    catch (const std::exception& error)
    {
        LogKit::W(file + ": " + error.what());
    }
    return {};
}

Task HostPackage::Init()
{
    if (!_initialization)
        _initialization = Load();
    return *_initialization;
}

Task HostPackage::Load()
{
    const std::string& name = remoteServices.packageName;
    _manifest = _inUse = Installed(name);
    if (!_inUse.version.empty())
        Assets::AddFolder(FolderOf(_inUse.version));
    const BuiltinPackageElement* element = GameSettingData::Setting().GetDefaultPackageElement(name);
    if (!element || !NeedsVersionOf(*element))
        co_return;
    try
    {
        co_await InstallShipped(element->packageVersion);
    }
    catch (const std::exception& error) // not fatal: the server has all files
    {
        LogKit::W("The shipped version of " + name + " can't be installed: " + error.what());
    }
    _manifest = _inUse;
}

Task HostPackage::InstallShipped(std::string version)
{
    const std::string& name = remoteServices.packageName;
    const std::string manifest = ReadShippedFile(remoteServices, ManifestOf(name, version));
    if (manifest.empty())
        co_return;
    co_await ApplyManifest(ReadManifest(manifest));
    _manifest.generation = "";
    if (const size_t missing = MissingFiles().size())
        LogKit::I(Format("{0} files of {1} {2} don't ship with the build", missing, name, version));
    co_await ActivateIfComplete();
    co_await ClearUnusedCacheFiles();
}

bool HostPackage::NeedsVersionOf(const BuiltinPackageElement& build) const
{
    if (build.packageVersion.empty())
        return false;
    if (_inUse.version.empty())
        return true;
    const bool isInstalled = build.packageVersion == _inUse.version && IsComplete();
    return !isInstalled && build.generation == remoteServices.generation &&
           PackageDownloadMgr::LastDownloadedVersion(build.packageName, build.generation).empty();
}

std::vector<PackageFile> HostPackage::MissingFilesOf(const PackageManifest& manifest) const
{
    std::vector<PackageFile> missing;
    std::error_code error;
    for (const PackageFile& file : manifest.files)
    {
        const auto size = std::filesystem::file_size(FolderOf(manifest.version) + "/" + file.path, error);
        if (error || (long long)size != file.size)
            missing.push_back(file);
    }
    return missing;
}

bool HostPackage::IsComplete() const
{
    return Assets::HasFolder(FolderOf(_inUse.version)) && MissingFilesOf(_inUse).empty();
}

std::optional<std::string> HostPackage::Read(const std::string& path) const
{
    const bool isInPackage = std::ranges::count(_inUse.files, path, &PackageFile::path) > 0;
    return isInPackage ? Files::Read(FolderOf(_inUse.version) + "/" + path) : std::nullopt;
}

// Saves an asset in `folder`. Returns false and saves nothing if its size or hash differs from the manifest.
static bool SaveIfValid(const PackageFile& file, const std::string& asset, const std::string& folder)
{
    const bool isValid = file.Matches(asset);
    if (isValid)
        Files::Write(folder + "/" + file.path, asset);
    return isValid;
}

// Copies unchanged assets from `oldFolder` into `folder`. Returns the files that are still missing.
static std::vector<PackageFile> CopyUnchanged(const std::vector<PackageFile>& files,
                                              const std::string& oldFolder, const std::string& folder)
{
    std::vector<PackageFile> missing;
    for (const PackageFile& file : files)
    {
        const std::string path = folder + "/" + file.path;
        if (file.Matches(Files::Read(path).value_or(""))) // from an interrupted download
            continue;
        Files::Remove(path);
        if (!SaveIfValid(file, Files::Read(oldFolder + "/" + file.path).value_or(""), folder))
            missing.push_back(file);
    }
    return missing;
}

// Returns how much of a file an interrupted download has left, see sdk::Download::canResume.
static long long ResumableBytes(const std::string& file)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(file + ".part", error);
    return error ? 0 : (long long)size;
}

// If the missing files of this version don't fit on the disk, deletes what was downloaded of it, as saved data
// needs the room, and throws.
Task HostPackage::CheckRoomFor(PackageManifest next)
{
    constexpr int BlockSize = 4096; // of the disk, where a file takes up whole blocks
    std::uintmax_t bytes = 1 << 20; // for saved data
    for (const PackageFile& file : MissingFilesOf(next))
        bytes += BlockSize + std::max(0LL, file.size - ResumableBytes(PartialFileOf(next.version, file)));
    std::error_code ignored; // with an error, `available` is the highest number
    if (std::filesystem::space(ThisDevice().dataFolder, ignored).available >= bytes)
        co_return;
    _manifest = _inUse;
    co_await ClearUnusedCacheFiles();
    throw std::runtime_error("version " + next.version + " doesn't fit on the disk");
}

Task HostPackage::ApplyManifest(PackageManifest next)
{
    co_await CheckRoomFor(next);
    const std::string oldFolder = FolderOf(_manifest.version), folder = FolderOf(next.version);
    const std::vector<PackageFile> missing =
        co_await RunOnWorker([=] { return CopyUnchanged(next.files, oldFolder, folder); });
    const GameSetting& setting = GameSettingData::Setting();
    for (const PackageFile& file : missing)
    {
        if (!StreamingAssetsHelper::FileExists(remoteServices.packageName, file.name, file.crc32))
            continue;
        std::string asset = ReadShippedFile(remoteServices, file.name);
        DecryptoHTXOR::XORBytes(asset, setting.headKey, setting.tailKey);
        co_await RunOnWorker([=] { return SaveIfValid(file, asset, folder); });
    }
    _manifest = next;
}

Task HostPackage::ActivateIfComplete()
{
    if (!MissingFiles().empty())
        co_return;
    co_await RunOnWorker([file = _folder + "/manifest.json", manifest = _manifest] {
        Files::Write(file, ToJson(manifest));
        return true;
    });
    Assets::RemoveFolder(FolderOf(_inUse.version));
    _inUse = _manifest;
    Assets::AddFolder(FolderOf(_inUse.version));
}

Task HostPackage::ClearUnusedCacheFiles()
{
    if (!MissingFiles().empty()) // the previous version is still in use
        co_return;
    try
    {
        co_await RunOnWorker([folder = _folder, used = _manifest.version] {
            for (const std::string& name : Files::List(folder))
                if (name != "versions" && name != "manifest.json")
                    Files::Remove(folder + "/" + name);
            for (const std::string& version : Files::List(folder + "/versions"))
                if (version != used)
                    Files::Remove(folder + "/versions/" + version);
            return true;
        });
    }
    catch (const std::exception& error) // not fatal: old files only take up disk space
    {
        LogKit::E(error.what());
    }
}

// ---------------------------------------------------------------- latest version and manifest

std::string HostPackage::UrlOf(const std::string& name, int attempt) const
{
    const bool isFallback = attempt % 2 == 1 && !remoteServices.fallbackHostServer.empty();
    return isFallback ? remoteServices.GetRemoteFallbackURL(name) : remoteServices.GetRemoteMainURL(name);
}

Task HostPackage::Get(std::shared_ptr<sdk::Download> download)
{
    Finally cancel([download] { download->isCanceled = true; });
    const std::string error = co_await sdk::Fetch(download);
    if (!error.empty())
        throw std::runtime_error(error);
}

Future<std::string> HostPackage::GetText(std::string name, std::string query)
{
    constexpr long long MaxBytes = 16 << 20;
    const std::string file = _folder + "/partial/" + name;
    std::string error;
    for (int attempt = 0; attempt < 2; ++attempt)
        try
        {
            co_await Get(
                std::make_shared<sdk::Download>(UrlOf(name, attempt) + query, file, timeout, MaxBytes));
            co_return Files::Read(file).value_or("");
        }
        catch (const std::exception& failure)
        {
            error = failure.what();
        }
    co_await NextFrame(); // never fails within the call: a callback may start the download again
    throw std::runtime_error(name + ": " + error);
}

Future<std::string> HostPackage::UpdatePackageVersion(bool appendTimeTicks)
{
    const std::string query = appendTimeTicks ? "&time=" + ToText(Clock::UnixMs()) : "";
    std::string version = co_await GetText(remoteServices.packageName + ".version", query);
    version.erase(version.find_last_not_of(" \r\n") + 1);
    co_return CheckFileName(version);
}

Task HostPackage::UpdatePackageManifest(std::string version)
{
    if (version != _manifest.version)
    {
        const std::string json = co_await GetText(ManifestOf(remoteServices.packageName, version), "");
        const PackageManifest next = ReadManifest(json);
        if (next.version != version)
            throw std::runtime_error("the manifest of version " + version + " is for version " +
                                     next.version);
        co_await ApplyManifest(next);
    }
    _manifest.generation = remoteServices.generation;
    co_await ActivateIfComplete();
}

// ---------------------------------------------------------------- downloads

struct HostPackage::DownloadState
{
    std::vector<PackageFile> waiting;
    std::vector<std::shared_ptr<sdk::Download>> downloads;
    PackageProgress progress;
    std::string error; // of the last file that failed; empty: none did

    PackageProgress Progress()
    {
        progress.downloadedBytes = 0;
        for (const auto& download : downloads)
            progress.downloadedBytes += download->receivedBytes;
        return progress;
    }
};

Task HostPackage::Download(std::function<void(const PackageProgress&)> onProgress)
{
    auto state = std::make_shared<DownloadState>();
    state->waiting = MissingFiles();
    state->progress.totalCount = int(state->waiting.size());
    for (const PackageFile& file : state->waiting)
        state->progress.totalBytes += file.size;

    std::vector<Task> workers;
    for (int i = 0; i < maxParallelDownloads; ++i)
        workers.push_back(DownloadWorker(state));
    for (Task all = All(workers); all.Running();)
    {
        co_await NextFrame();
        if (onProgress)
            onProgress(state->Progress());
    }
    if (!state->error.empty())
    {
        co_await CheckRoomFor(_manifest); // other files may have filled the disk
        throw std::runtime_error(state->error);
    }
    co_await ActivateIfComplete();
}

Task HostPackage::DownloadWorker(std::shared_ptr<DownloadState> state)
{
    while (!state->waiting.empty())
    {
        PackageFile file = std::move(state->waiting.back());
        state->waiting.pop_back();
        const std::string error = co_await DownloadWithRetries(file, state);
        if (error.empty())
            ++state->progress.downloadedCount;
        else
        {
            state->error = error;
            state->waiting.clear();
        }
    }
}

Future<std::string> HostPackage::DownloadWithRetries(PackageFile file, std::shared_ptr<DownloadState> state)
{
    const std::string partialFile = PartialFileOf(_manifest.version, file);
    const std::string folder = FolderOf(_manifest.version);
    std::string error;
    for (int attempt = 0; attempt <= maxRetries; ++attempt)
    {
        auto download =
            std::make_shared<sdk::Download>(UrlOf(file.name, attempt), partialFile, timeout, file.size);
        download->canResume = file.size > MinResumableSize;
        state->downloads.push_back(download);
        try
        {
            co_await Get(download);
            const GameSetting& setting = GameSettingData::Setting();
            const bool isValid = co_await RunOnWorker([=, head = setting.headKey, tail = setting.tailKey] {
                const std::string asset = DecryptoHTXOR::DecryptStream(partialFile, head, tail).value_or("");
                Files::Remove(partialFile);
                return SaveIfValid(file, asset, folder);
            });
            if (isValid)
                co_return "";
            error = "its size or hash differs from the manifest";
        }
        catch (const std::exception& failure)
        {
            error = failure.what();
        }
        download->receivedBytes = 0;
    }
    co_return file.name + ": " + error;
}

} // namespace game
