/*
 * Keeps the newest usable levels of one game style selected and fetches newer ones in the
 * background. GetLevelsAsync loads the shipped and the active downloaded levels, passes the newer
 * to Select and then starts a refresh without waiting for it. The refresh stores a pending
 * manifest, the files and at last the active manifest, and its result goes through Select too. A
 * fetched remote config clears the cache key, which forces the next load. The coroutines share
 * _selected, _cacheKey and _refreshing, which can change during a co_await, so the remote config
 * is read again after a download.
 */
#include "game/catalogs/LevelCatalogLogic.h"

#include "engine/tasks/Clock.h"
#include "engine/tasks/Threads.h"
#include "framework/App.h"
#include "framework/events/EventKit.h"
#include "game/catalogs/LevelTexts.h"
#include "game/player/EventDefines.h"
#include "game/player/reports/StatisticsManager.h"
#include <cmath>

namespace game
{

LevelCatalogLogic::LevelCatalogLogic(ENumGameStyle style) : _style(style)
{
    if (App::Event) // null in tools that run without an App
        App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this,
                             &LevelCatalogLogic::OnRemoteConfigFetched);
}

std::string LevelCatalogLogic::CurrentConfigVersion() const
{
    // Selected levels without a version fall back to the remote version, and "local" is the last
    // resort. With nothing selected and the remote version "12" the result is "12".
    const std::string version =
        _selected && !_selected->version.empty() ? _selected->version : GetRemoteLevels(_style).version;
    return version.empty() ? "local" : version;
}

// ---------------------------------------------------------------- selecting levels

// The levels with the higher version; `b` if the versions are equal.
static Levels Newer(const Levels& a, const Levels& b)
{
    // The order of the arguments decides a tie: GetLevelsAsync prefers the downloaded levels to
    // equal shipped ones, and Select keeps the current pointer and so reports no change. A null
    // `a` never replaces a valid `b`; if both are null, so is the result.
    return !b || (a && CompareConfigVersion(a->version, b->version) > 0) ? a : b;
}

static std::string VersionOf(const Levels& levels)
{
    return GetLogValue(levels ? levels->version : "");
}

static std::string SourceOf(const Levels& levels)
{
    return !levels ? "none" : levels->isShipped ? "local" : "active_remote";
}

Future<Levels> LevelCatalogLogic::GetLevelsAsync()
{
    // Read before loading, so that Select stores the key this load began with. If the config
    // changes meanwhile, the keys differ and the next call loads again.
    const RemoteLevels remote = GetRemoteLevels(_style);
    if (!_selected || _cacheKey != remote.CacheKey())
    {
        const Levels shipped = co_await LoadShipped();
        const Levels downloaded = co_await LoadActive();
        const Levels newest = Newer(shipped, downloaded);
        LogKit::I(
            Format("[QNGame] {0} level catalog version candidates. bundled={1}, active={2}, selected={3}, "
                   "selectedSource={4}",
                   _style, VersionOf(shipped), VersionOf(downloaded), VersionOf(newest), SourceOf(newest)));
        // Select keeps the current levels in this case and still stores the key, so the failed
        // load isn't repeated until the key changes. Without current levels the next call tries
        // again.
        if (!newest && _selected)
            LogKit::W(
                Format("[QNGame] Keep current {0} level package because reloading local sources failed.",
                       GameStyleName(_style)));
        Select(newest, remote);
        if (!_selected)
            LogKit::W(Format("[QNGame] {0} level catalog selected null. reason=none, remoteStatus={1}, "
                             "remoteVersion={2}",
                             _style, remote.status, GetLogValue(remote.version)));
    }
    // Also runs when the cached levels are used, which gives a failed download another chance. The
    // caller doesn't wait for it and gets the current levels.
    TryRefreshRemoteLevelCatalog();
    co_return _selected;
}

bool LevelCatalogLogic::Select(const Levels& levels, const RemoteLevels& remote)
{
    const Levels newest = Newer(levels, _selected); // a download may have completed while these were loading
    const bool isOther = newest != _selected;
    // Both fields are set before OnLevelsChanged, so an override that calls Selected sees the new
    // levels.
    _selected = newest;
    _cacheKey = remote.CacheKey();
    if (isOther)
        OnLevelsChanged();
    return isOther;
}

// Selects the levels again. The current ones stay in use until newer ones are loaded.
void LevelCatalogLogic::OnRemoteConfigFetched()
{
    // Without a key GetLevelsAsync can't take its shortcut, and without _refused a version that
    // was refused before may be downloaded again.
    _cacheKey.clear();
    _refused.clear();
    LogKit::I(Format("[QNGame] {0} level catalog cache invalidated after remote config fetched.", _style));
    GetLevelsAsync();
}

Future<Levels> LevelCatalogLogic::LoadActive()
{
    const LevelCache cache(_style);
    const auto manifest = co_await RunOnWorker([=] { return cache.ReadActiveManifest(); });
    if (!manifest)
        co_return nullptr;
    co_return co_await LoadDownloaded(*manifest);
}

// ---------------------------------------------------------------- downloading updates

std::string LevelCatalogLogic::ReasonToSkip(const RemoteLevels& remote) const
{
    if (!remote.CanBeUsed())
        return Format("[QNGame] Remote {0} level catalog unavailable. status={1}, remoteVersion={2}",
                      GameStyleName(_style), remote.status, GetLogValue(remote.version));
    // Levels marked "local" or without a version are compared as an empty version.
    const std::string version = _selected && _selected->version != "local" ? _selected->version : "";
    if (CompareConfigVersion(remote.version, version) <= 0)
        return Format("[QNGame] Skip pending {0} level catalog download. remote={1}, localSource={2}, "
                      "local={3}",
                      GameStyleName(_style), remote.version, SourceOf(_selected), VersionOf(_selected));
    if (remote.CacheKey() == _refused)
        return Format("[QNGame] Skip pending {0} level catalog download: version {1} was refused.",
                      GameStyleName(_style), remote.version);
    // Asked last, so the storage is only queried for a version that would otherwise be downloaded.
    if (!LevelCache(_style).HasRoom())
        return Format("[QNGame] Skip pending {0} level catalog download: no room to store it.",
                      GameStyleName(_style));
    return "";
}

void LevelCatalogLogic::TryRefreshRemoteLevelCatalog()
{
    const RemoteLevels remote = GetRemoteLevels(_style);
    // An empty reason replaces the old one too, so the same reason is logged again if it returns
    // after a download was possible.
    const std::string reason = ReasonToSkip(remote), before = std::exchange(_skipped, reason);
    if (!reason.empty() && reason != before)
        LogKit::I(reason);
    // The key is only inserted if there is no reason to skip. The insertion fails while a download
    // with the same key is running, so repeated calls don't start a second one.
    if (!reason.empty() || !_refreshing.insert(remote.CacheKey()).second)
        return;
    LogKit::I(Format("[QNGame] Remote {0} level catalog refresh scheduled. cacheKey={1}, localSource={2}, "
                     "localVersion={3}, remoteVersion={4}",
                     GameStyleName(_style), remote.CacheKey(), SourceOf(_selected), VersionOf(_selected),
                     remote.version));
    RefreshRemoteLevelCatalogAsync(remote);
}

// Takes a copy of `remote`, because the coroutine goes on after its caller has returned.
Task LevelCatalogLogic::RefreshRemoteLevelCatalogAsync(RemoteLevels remote)
{
    const std::string cacheKey = remote.CacheKey();
    const std::string title = Format("[QNGame] Remote {0} level catalog refresh ", GameStyleName(_style));
    const double start = Clock::Real();
    auto totalMs = [start] { return std::lround((Clock::Real() - start) * 1000); };
    try
    {
        const Levels next = co_await DownloadAndActivateRemoteLevelCatalogAsync(remote);
        // The whole key is compared here, while the activation compared only the version.
        const std::string current = GetRemoteLevels(_style).CacheKey();
        if (!next)
            LogKit::I(title +
                      Format("finished without activation. cacheKey={0}, totalMs={1}", cacheKey, totalMs()));
        else if (current != cacheKey)
            LogKit::I(title +
                      Format("skipped because cache key is stale. old={0}, current={1}", cacheKey, current));
        else
        {
            // Select compares the versions once more, so levels that aren't newer than the current
            // ones change nothing and aren't reported to the statistics.
            const bool isOther = Select(next, remote);
            if (isOther)
                StatisticsManager::LogUserActionLevelUpdate(next->version, next->levelCount, "next",
                                                            GameStyleName(_style));
            LogKit::I(title + Format("end. changed={0}, source={1}, version={2}, count={3}, totalMs={4}",
                                     isOther, SourceOf(next), next->version, next->levelCount, totalMs()));
        }
    }
    catch (const std::exception& error)
    {
        LogKit::W(title +
                  Format("failed. cacheKey={0}, totalMs={1}, error={2}", cacheKey, totalMs(), error.what()));
    }
    // Placed after the catch block, so that a failed download releases its key as well. Otherwise
    // this version couldn't be tried again.
    _refreshing.erase(cacheKey);
}

// The active manifest is written last, so an interrupted download never replaces the version in use.
Future<Levels> LevelCatalogLogic::DownloadAndActivateRemoteLevelCatalogAsync(RemoteLevels remote)
{
    const std::string title = Format("[QNGame] Pending {0} level catalog ", GameStyleName(_style));
    const std::shared_ptr<PendingLevels> pending = co_await FindFiles(remote);
    if (!pending || !co_await Store(pending->manifest))
        co_return nullptr;

    LevelCatalogManifest manifest = pending->manifest;
    manifest.downloadedCount = co_await DownloadAndValidatePendingLevelFilesAsync(pending);
    if (manifest.downloadedCount != manifest.fileCount)
    {
        LogKit::W(title + Format("incomplete. version={0}, prepared={1}, expected={2}", remote.version,
                                 manifest.downloadedCount, manifest.fileCount));
        // Set when the last attempt for a file brought what the catalog describes, but with
        // invalid content. A failed connection doesn't set it, so a later refresh may try the
        // version again.
        if (pending->isRefused)
            Refuse(remote);
        co_await Store(manifest);
        co_return nullptr;
    }
    // Loads the levels while the manifest is still pending, so a version that can't be loaded
    // doesn't become the active one.
    const Levels levels = co_await LoadDownloaded(manifest);
    if (!levels)
    {
        LogKit::W(title + "validation failed after download. version=" + remote.version);
        co_return nullptr;
    }
    // The config may have changed during the download, and a version it no longer names must not
    // become active.
    const std::string current = GetRemoteLevels(_style).version;
    if (current != remote.version)
    {
        LogKit::I(title +
                  Format("activation skipped because remote version changed. pending={0}, current={1}",
                         remote.version, GetLogValue(current)));
        co_return nullptr;
    }
    manifest.state = "active";
    manifest.completed = true;
    if (!co_await Store(manifest))
        co_return nullptr;
    LogKit::I(title + Format("activated. version={0}, count={1}, cacheKey={2}, path={3}", remote.version,
                             manifest.fileCount, remote.CacheKey(), levels->path));
    co_return levels;
}

// For example 2026-12-23T14:58:12.3450000Z.
static std::string UtcNow()
{
    const long long now = Clock::UnixMs();
    // Adding 1000 keeps the leading zeros of the milliseconds: 45 becomes 1045, and without its
    // first digit "045". The four zeros fill the fraction up to seven digits.
    return Clock::FormatDate("%Y-%m-%dT%H:%M:%S.", Clock::Utc(now)) + ToText(now % 1000 + 1000).substr(1) +
           "0000Z";
}

Future<bool> LevelCatalogLogic::Store(LevelCatalogManifest manifest) const
{
    manifest.updatedAtUtc = UtcNow();
    // The lambda owns copies of the cache and the manifest, so the worker thread doesn't touch
    // this object.
    return RunOnWorker([cache = LevelCache(_style), manifest] { return cache.WriteManifest(manifest); });
}

} // namespace game
