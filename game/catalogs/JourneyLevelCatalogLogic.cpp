/*
 * Supplies Journey levels by number, from the levels shipped with the game or from a downloaded
 * version in the disk cache. The overrides of LevelCatalogLogic turn a catalog into a
 * LevelPackage, or prepare the download of a new version. A request for a level then looks in the
 * loaded levels, next in the prefetched ones, and only then reads the file on a worker thread.
 * Loaded and prefetched levels belong to the selected package, so both are dropped when the
 * selection changes. The functions at the end forward to one shared JourneyLevels object.
 */
#include "engine/assets/Assets.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Texts.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include "framework/events/EventKit.h"
#include "game/catalogs/Catalogs.h"
#include "game/catalogs/JourneyPrefetch.h"
#include "game/catalogs/LevelCatalogLogic.h"
#include "game/catalogs/LevelFiles.h"
#include "game/catalogs/LevelTexts.h"
#include "game/catalogs/LevelValidation.h"
#include "game/catalogs/VersionUtil.h"
#include "game/player/EventDefines.h"
#include "sdk/core/values/Hash.h"
#include <algorithm>
#include <cmath>

namespace game
{
namespace
{

using JourneyLevelCatalogLogic::Level;
using Catalog = std::shared_ptr<const LevelCatalogConfig>;

class JourneyLevels : public LevelCatalogLogic
{
public:
    JourneyLevels() : LevelCatalogLogic(ENumGameStyle::Journey) {}

    Future<Level> EnsureLevelDataAsync(int level);

    // The lambda asks for Selected() on each call, so a prefetch uses the package that is selected
    // when the load begins.
    JourneyPrefetch prefetch{[this](int level) { return LoadLevelDataAsync(Selected(), level); }};

protected:
    Future<Levels> LoadShipped() override;
    Future<Levels> LoadDownloaded(LevelCatalogManifest manifest) override;
    Future<std::shared_ptr<PendingLevels>> FindFiles(RemoteLevels remote) override;
    void OnLevelsChanged() override;

private:
    // Returns PendingLevels::isValid.
    auto Validator() const
    {
        // Captures a copy of the limits instead of `this`, so the check doesn't depend on this
        // object wherever it is called.
        return [limits = _limits](const auto& file, const auto& entry, const auto& path) {
            return ReadDownloadedJourneyLevel(file, entry, limits, path) != nullptr;
        };
    }

    Level GetCachedLevelData(int level) const;
    Future<Level> LoadLevelDataAsync(Levels levels, int level);
    Task RedownloadLevel(std::string version, LevelCatalogEntry entry);

    const LevelLimits _limits = ReadLevelLimits();
    // The key is the id after wrapping, so with 100 levels the requests 1 and 101 share one entry.
    std::map<int, Level> _levels;    // loaded levels, by catalog id
    std::set<std::string> _repaired; // names of invalid files that are being downloaded again
};

// ---------------------------------------------------------------- the catalog

// Whether the catalog has the expected version and supports this version of the game. Logs why not.
bool IsCompatible(const LevelCatalogConfig& catalog, const std::string& version, const std::string& path)
{
    const std::string own = Trim(catalog.catalogVersion), oldestGame = Trim(catalog.miniAppVersion);
    // The versions are compared only if both are known: a catalog that states none passes, and so
    // does a shipped one, for which `version` is empty. For example, a catalog with "12" in a
    // download of "13" is rejected.
    if (!own.empty() && !version.empty() && own != version)
    {
        LogKit::W(Format("Journey level catalog version mismatch. expected={0}, catalog={1}, path={2}",
                         version, SingleLine(own), path));
        return false;
    }
    if (oldestGame.empty() || !VersionUtil::IsCurrentVersionLessThan(oldestGame))
        return true;
    LogKit::W(Format("Journey level catalog requires newer app version. miniAppVersion={0}, path={1}",
                     SingleLine(oldestGame), path));
    return false;
}

// `version` is that of the download, for catalogs that don't state one; it is empty for shipped levels.
// Returns nullptr if the catalog is missing or doesn't fit.
Levels PackageOf(const Catalog& catalog, const std::string& version, const std::string& path)
{
    if (!catalog || !IsCompatible(*catalog, version, path))
        return nullptr;
    const std::string own = Trim(catalog->catalogVersion);
    // The catalog's own version wins over that of the download. An empty `version` is also what
    // marks the package as shipped, which later decides whether level files come from the assets
    // or from the cache.
    return std::make_shared<LevelPackage>(LevelPackage{.version = own.empty() ? version : own,
                                                       .isShipped = version.empty(),
                                                       .path = path,
                                                       .levelCount = GetCatalogLevelCount(*catalog),
                                                       .catalog = catalog});
}

void LogSource(const char* source, const LevelPackage& levels)
{
    LogKit::I(Format("[QNGame] Journey level catalog load from {0}. version={1}, count={2}, path={3}", source,
                     GetLogValue(levels.version), levels.levelCount, levels.path));
}

Future<Levels> JourneyLevels::LoadShipped()
{
    const std::string path = "Assets/QNGame/Bundles/Configs/Levels/LevelCatalog.bytes";
    const std::string file = Assets::Bytes(path);
    if (file.empty())
    {
        LogKit::E("Journey level catalog config not found at " + path + ".");
        co_return nullptr;
    }
    // The lambda copies the file and the path, so the worker shares no data with this coroutine.
    const Catalog catalog = co_await RunOnWorker([=] { return ReadLevelCatalog(file, path); });
    const Levels levels = PackageOf(catalog, "", path);
    if (levels)
        LogSource("bundled", *levels);
    co_return levels;
}

// Called on a worker thread. nullptr if the file is missing or isn't the one that the manifest describes.
Catalog ReadDownloadedCatalog(const LevelCache& cache, const LevelCatalogManifest& manifest,
                              const std::string& path)
{
    const std::string file = cache.Read(path);
    if (file.empty())
    {
        LogKit::W(
            Format("[QNGame] Journey level catalog manifest missing catalog bytes. version={0}, path={1}",
                   manifest.cfg_ver, path));
        return nullptr;
    }
    const std::string expected = NormalizeHash(manifest.catalogHash);
    // The hash is made as long as the expected one, so that the two can be compared directly. A
    // manifest without a hash skips the check.
    const std::string actual = sdk::HashOf(file, expected.size());
    if (expected.empty() || actual == expected)
        return ReadLevelCatalog(file, path);
    LogKit::W(
        Format("[QNGame] Journey level catalog manifest hash mismatch. expected={0}, actual={1}, path={2}",
               expected, actual, path));
    return nullptr;
}

Future<Levels> JourneyLevels::LoadDownloaded(LevelCatalogManifest manifest)
{
    const LevelCache cache(ENumGameStyle::Journey);
    const std::string path = cache.FolderOf(manifest.cfg_ver) + "/" + LevelCache::LevelCatalogFileName;
    const Catalog catalog =
        co_await RunOnWorker([=] { return ReadDownloadedCatalog(cache, manifest, path); });
    const Levels levels = PackageOf(catalog, manifest.cfg_ver, path);
    // The manifest and the catalog must agree on the number of levels. If they don't, the download
    // counts as unusable, although the catalog itself could be read.
    if (levels && levels->levelCount != manifest.fileCount)
    {
        LogKit::W(Format(
            "[QNGame] Journey level catalog manifest count mismatch. expected={0}, actual={1}, path={2}",
            manifest.fileCount, levels->levelCount, path));
        co_return nullptr;
    }
    if (levels && manifest.state == "active")
        LogSource("active manifest", *levels);
    co_return levels;
}

// Lets the download copy files from the active version.
void ReuseFilesOf(const LevelPackage& active, PendingLevels& pending)
{
    pending.activeVersion = active.version;
    // Maps the key of each active entry to its file name, so that an entry of the new version with
    // the same key can be matched to a file that is already on the device.
    for (const LevelCatalogEntry& entry : active.catalog->levels)
        pending.activeFiles.emplace(ReuseKey(entry), Trim(entry.file));
    LogKit::I(Format("[QNGame] Pending journey level files can reuse active cache. pending={0}, active={1}, "
                     "reusableFiles={2}",
                     pending.remote.version, active.version, pending.activeFiles.size()));
}

// Downloads and checks the catalog of a remote version, stores it in the folder of that version
// and returns the list of level files to fetch. No level file is downloaded here. Each failure
// gives nullptr, but only an incompatible catalog is also refused; a failed download or an
// unreadable catalog is not.
Future<std::shared_ptr<PendingLevels>> JourneyLevels::FindFiles(RemoteLevels remote)
{
    constexpr size_t MaxBytes = 1 << 20; // enough for 10,000 levels
    const std::string name = LevelCache::LevelCatalogFileName, url = remote.UrlOf(name);
    LogKit::I(Format("[QNGame] Pending journey level catalog download begin. version={0}, url={1}",
                     remote.version, url));
    const std::string file = co_await DownloadRemoteBytesAsync(ENumGameStyle::Journey, url, MaxBytes);
    if (file.empty())
        co_return nullptr;
    const Catalog catalog = co_await RunOnWorker([=] { return ReadLevelCatalog(file, url); });
    if (!catalog) // perhaps a server's error page, or the login page of a public network
        co_return nullptr;
    if (!IsCompatible(*catalog, remote.version, url))
    {
        Refuse(remote);
        co_return nullptr;
    }

    // The hash is taken from the same bytes that are written to the cache below, because
    // ReadDownloadedCatalog compares it with the stored file. The manifest keeps its default state
    // "pending" and a downloadedCount of 0.
    PendingLevels pending{.style = ENumGameStyle::Journey,
                          .remote = remote,
                          .files = catalog->levels,
                          .manifest = {.isOfJourney = true,
                                       .cfg_ver = remote.version,
                                       .catalogVersion = Trim(catalog->catalogVersion),
                                       .catalogFile = name,
                                       .catalogHash = sdk::HashOf(file, 64),
                                       .fileCount = GetCatalogLevelCount(*catalog)},
                          .isValid = Validator()};
    const std::string path = pending.cache.FolderOf(remote.version) + "/" + name;
    // The worker gets its own copy of the cache, since writing blocks and LevelCache asks for a
    // copy on worker threads.
    const bool isStored =
        co_await RunOnWorker([=, cache = pending.cache] { return cache.Write(path, file); });
    if (!isStored)
    {
        LogKit::W(Format("[QNGame] Pending journey level catalog cache write failed. version={0}, path={1}",
                         remote.version, path));
        co_return nullptr;
    }
    // Files are reused only from a different version. With the same version, the active files are
    // already in the folder that this download uses.
    if (const Levels active = co_await LoadActive(); active && active->version != remote.version)
        ReuseFilesOf(*active, pending);
    co_return std::make_shared<PendingLevels>(pending);
}

// ---------------------------------------------------------------- loading a level

// The catalog id of a level. After the last level, the first follows.
int IdOf(const LevelPackage& levels, int level)
{
    // Numbers below 1 count as 1. With 100 levels, 100 stays 100, 101 becomes 1 and 250 becomes
    // 50. The package must have at least one level, because levelCount is the divisor.
    return (std::max(level, 1) - 1) % levels.levelCount + 1;
}

// Records where the level came from, and fills in the version and the name only if the level file
// leaves them empty. A file "Level_7.bytes" gives the name "Level_7"; a file name without a dot is
// used whole.
void ApplyLevelConfigMetadata(JourneyLevelData& level, const std::string& file, const LevelPackage& levels)
{
    level.configName = file;
    level.configVersion = levels.version;
    level.configSource = levels.isShipped ? "local" : "cache";
    if (level.version.empty())
        level.version = levels.version;
    if (Trim(level.levelInfo.name).empty())
        level.levelInfo.name = file.substr(0, file.rfind('.'));
}

Level JourneyLevels::GetCachedLevelData(int level) const
{
    // Without a selected package there is no id to look up, so the result is nullptr, just as for
    // a level that isn't loaded yet.
    auto known = Selected() ? _levels.find(IdOf(*Selected(), level)) : _levels.end();
    return known == _levels.end() ? nullptr : known->second;
}

void JourneyLevels::OnLevelsChanged()
{
    // The map is keyed by id alone, so levels of the previous package would otherwise be returned
    // for the same ids of the new one. The prefetched levels are cleared for the same reason,
    // before listeners hear of the change.
    _levels.clear();
    prefetch.ClearPrefetchedLevelData();
    if (App::Event) // null in tools that run without an App
        App::Event->DispatchEventLater(EventDefines::OnJourneyLevelsChange);
}

Future<Level> JourneyLevels::EnsureLevelDataAsync(int level)
{
    if (Level known = GetCachedLevelData(level))
        co_return known;
    const Levels levels = co_await GetLevelsAsync();
    if (!levels)
        co_return nullptr;
    // Prefetched levels are keyed by the requested number, not by the wrapped id, so the original
    // `level` is passed on.
    Level loaded = prefetch.TakePrefetchedLevelData(level);
    if (!loaded)
    {
        // If the prefetch is working on this very level, it is stopped first, so that the file
        // isn't loaded twice at the same time.
        prefetch.CancelPrefetchIfResolvingLevel(level);
        loaded = co_await LoadLevelDataAsync(levels, level);
    }
    // Another package may have been selected during the awaits above. The level is still returned
    // to the caller then, but storing it would mix levels of two packages in one map.
    if (loaded && levels == Selected())
        _levels[IdOf(*levels, level)] = loaded;
    co_return loaded;
}

// Takes the package by value, so it stays alive during the await even if another one is selected
// meanwhile. It neither reads nor fills _levels; that is up to EnsureLevelDataAsync, which lets
// the prefetch use this function as well.
Future<Level> JourneyLevels::LoadLevelDataAsync(Levels levels, int level)
{
    if (!levels)
        co_return nullptr;
    const double start = Clock::Real();
    const int id = IdOf(*levels, level);
    // The catalog must have an entry for each id from 1 to levelCount, because the result of the
    // search is dereferenced directly.
    const LevelCatalogEntry entry = *std::ranges::find(levels->catalog->levels, id, &LevelCatalogEntry::id);
    const std::string name = Trim(entry.file);
    // Level files lie next to their catalog: the part of the catalog's path up to the last slash
    // is kept and the file name is added. This works for the assets and for the cache alike.
    const std::string path = levels->path.substr(0, levels->path.rfind('/') + 1) + name;

    const std::string shipped = levels->isShipped ? Assets::Bytes(path) : "";
    if (levels->isShipped && shipped.empty())
        LogKit::W("Journey level bundled file not found: " + path);
    // The LevelCache is created in the capture list, thus before the worker starts, because its
    // constructor belongs on the main thread. The blocking read then happens on the worker.
    const auto data = co_await RunOnWorker([=, cache = LevelCache(ENumGameStyle::Journey), limits = _limits] {
        return levels->isShipped ? ReadJourneyLevel(shipped, limits, path)
                                 : ReadDownloadedJourneyLevel(cache.Read(path), entry, limits, path);
    });
    const std::string what = Format("requested={0}, loadLevel={1}, file={2}", level, id, name);
    if (!data)
    {
        LogKit::E("[QNGame][LoadTiming] LoadJourneyLevelData failed. " + what);
        // Only a cached file can be replaced by a download. The repair isn't awaited, so the
        // current request fails with nullptr and a later one can find the new file.
        if (!levels->isShipped)
            RedownloadLevel(levels->version, entry);
        co_return nullptr;
    }
    LogKit::I((levels->isShipped ? "Journey level load from bundled " : "Journey level load from cache ") +
              path);
    ApplyLevelConfigMetadata(*data, name, *levels);
    LogKit::I(
        Format("[QNGame][LoadTiming] LoadJourneyLevelData end. {0}, source={1}, version={2}, totalMs={3}",
               what, data->configSource, data->configVersion, std::lround((Clock::Real() - start) * 1000)));
    co_return data;
}

// Downloads an invalid file of the cache again, so that the player's next attempt finds it.
Task JourneyLevels::RedownloadLevel(std::string version, LevelCatalogEntry entry)
{
    LogKit::W(
        Format("[QNGame] Active journey level cache missing or invalid. level={0}, file={1}, version={2}",
               entry.id, entry.file, version));
    const RemoteLevels remote = GetRemoteLevels(ENumGameStyle::Journey);
    // A repair makes sense only while the server still offers the version that is in use;
    // otherwise the file would come from other levels. The insert fails if the same file is
    // already being repaired, which keeps repeated attempts from starting parallel downloads.
    if (!remote.CanBeUsed() || remote.version != version || !_repaired.insert(entry.file).second)
        co_return;
    co_await EnsurePendingLevelFileAsync(
        std::make_shared<PendingLevels>(
            PendingLevels{.style = ENumGameStyle::Journey, .remote = remote, .isValid = Validator()}),
        entry);
    // Removed whatever the outcome of the download, so that a file that is still invalid can be
    // tried again.
    _repaired.erase(entry.file);
}

} // namespace

// ---------------------------------------------------------------- functions of Catalogs.h

Task JourneyLevelCatalogLogic::InitAsync()
{
    return The<JourneyLevels>().GetLevelsAsync();
}

Future<Level> JourneyLevelCatalogLogic::EnsureLevelDataAsync(int level)
{
    return The<JourneyLevels>().EnsureLevelDataAsync(level);
}

int JourneyLevelCatalogLogic::CurrentLevelCount()
{
    // Before a package is selected there is nothing to count, so callers must expect 0.
    const Levels& levels = The<JourneyLevels>().Selected();
    return levels ? levels->levelCount : 0;
}

std::string JourneyLevelCatalogLogic::CurrentConfigVersion()
{
    return The<JourneyLevels>().CurrentConfigVersion();
}

void JourneyLevelCatalogLogic::PrefetchNextLevelData(int currentLevel)
{
    The<JourneyLevels>().prefetch.PrefetchNextLevelData(currentLevel);
}

} // namespace game
