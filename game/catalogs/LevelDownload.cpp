/*
 * Reads from the remote config which levels to download, and brings the files of a pending version
 * into its folder. DownloadAndValidatePendingLevelFilesAsync starts a few workers that take files
 * from one shared list. For each file, EnsurePendingLevelFileAsync first looks for a stored copy,
 * then for the same content in the active version, and only then downloads it. Reading, checking
 * and writing run on worker threads. The work stops when the remote config names another version,
 * and the number of prepared files tells the caller whether the set is complete.
 */
#include "game/catalogs/LevelDownload.h"

#include "engine/assets/Data.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Texts.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include "game/catalogs/LevelTexts.h"
#include "game/catalogs/LevelValidation.h"
#include "game/player/RemoteConfigManager.h"
#include "sdk/core/values/KivoValue.h"
#include "sdk/core/web/HttpClient.h"
#include "sdk/core/web/Url.h"
#include <algorithm>

namespace game
{

// ---------------------------------------------------------------- remote config and requests

RemoteLevels GetRemoteLevels(ENumGameStyle style)
{
    const std::optional<RemoteLevelConfig>& config = RemoteConfigManager::Instance().level;
    if (!config)
        return {.status = "missing"};
    const bool isJourney = style == ENumGameStyle::Journey;
    RemoteLevels remote{.prefix = Trim(isJourney ? config->prefix : config->classic_prefix),
                        .version = Trim(isJourney ? config->cfg_ver : config->classic_cfg_ver)};
    const bool isManifest = remote.version.find("_manifest.json") != std::string::npos; // see LevelCache
    // The version becomes a folder name and a part of the URL. An unsuitable one is cleared, which
    // gives the status "version_empty" below unless an earlier case applies.
    if (!IsSafeFileName(remote.version) || isManifest)
        remote.version.clear();
    // The first case that applies wins, so a disabled config is reported as such even if its
    // prefix is empty too.
    remote.status = !config->enable          ? "disabled"
                    : remote.prefix.empty()  ? "prefix_empty"
                    : remote.version.empty() ? "version_empty"
                                             : "ready";
    return remote;
}

static bool IsCurrentRemoteLevelConfigVersion(const PendingLevels& levels)
{
    return GetRemoteLevels(levels.style).version == levels.remote.version;
}

std::string RemoteLevels::UrlOf(const std::string& file) const
{
    // Removes the slashes at the end, so that exactly one follows: "levels//" becomes "levels". A
    // prefix of slashes alone becomes empty, because npos + 1 is 0.
    const std::string folder = prefix.substr(0, prefix.find_last_not_of('/') + 1);
    return folder + "/" + sdk::Url::Escape(version) + "/" + sdk::Url::Escape(file);
}

// Fits an error message into one line of the log.
static std::string GetDownloadErrorMessage(const std::string& reason)
{
    constexpr size_t RemoteDownloadErrorMaxLength = 256;
    return reason.empty() ? "unknown" : Truncate(SingleLine(reason), RemoteDownloadErrorMaxLength);
}

// Returns an empty text for a failed request as well as for an empty response, so callers have one
// case to handle. Exceptions other than HttpException are passed on to the caller.
Future<std::string> DownloadRemoteBytesAsync(ENumGameStyle style, std::string url, size_t maxBytes)
{
    constexpr float RemoteDownloadTimeoutSeconds = 10;
    const bool isCompressed = style == ENumGameStyle::Journey; // its files are gzip files themselves
    try
    {
        const sdk::HttpResponse response =
            co_await The<sdk::HttpClient>().SendRequest({.Url = url,
                                                         .Timeout = RemoteDownloadTimeoutSeconds,
                                                         .MaxBytes = maxBytes,
                                                         .LogPolicy = sdk::HttpLogPolicy::MetadataOnly,
                                                         .AcceptsCompression = !isCompressed});
        if (response.Body.empty())
            LogKit::W(Format("Download {0} level config is empty. Use local fallback. url={1}, code={2}",
                             GameStyleName(style), url, response.StatusCode));
        co_return response.Body;
    }
    catch (const sdk::HttpException& error)
    {
        LogKit::W(Format("Download {0} level config failed. Use local fallback. url={1}, code={2}, error={3}",
                         GameStyleName(style), url, error.StatusCode, GetDownloadErrorMessage(error.Reason)));
    }
    co_return "";
}

// ---------------------------------------------------------------- one file

std::string ReuseKey(const LevelCatalogEntry& entry)
{
    // A size of 1200 and the hash "AB-CD" give "1200:abcd". Without a size or a hash there is
    // nothing to recognize the content by, so the key is empty.
    const std::string hash = NormalizeHash(entry.hash);
    return entry.size <= 0 || hash.empty() ? "" : Format("{0}:{1}", entry.size, hash);
}

namespace
{

using Pending = std::shared_ptr<PendingLevels>;

// Called on a worker thread, like TryReuseActiveLevelFile.
bool IsReady(const PendingLevels& levels, const LevelCatalogEntry& entry, const std::string& path)
{
    // Finds files that an earlier, interrupted download has left in the folder of this version, so
    // they aren't downloaded again. They are validated again before use.
    const std::string file = levels.cache.Read(path);
    return !file.empty() && levels.isValid(file, entry, path);
}

// A file with another content is not logged: the level has changed in the new version.
bool TryCopyActiveLevelFile(const PendingLevels& levels, const std::string& name,
                            const LevelCatalogEntry& entry, const std::string& path)
{
    const std::string source = levels.cache.FolderOf(levels.activeVersion) + "/" + name;
    const std::string file = levels.cache.Read(source);
    // The file is written only after both checks have passed. It is copied, not moved, because the
    // active version stays in use until the new one is complete.
    return ValidationError(file, entry, source).empty() && levels.isValid(file, entry, source) &&
           levels.cache.Write(path, file);
}

bool TryReuseActiveLevelFile(const PendingLevels& levels, const LevelCatalogEntry& entry,
                             const std::string& path)
{
    if (levels.activeVersion.empty())
        return false;
    const std::string name = Trim(entry.file);
    if (TryCopyActiveLevelFile(levels, name, entry, path))
        return true;
    // The level may have kept its content under another file name, so it is looked up by size and
    // hash. If the name found is the one tried above, a second attempt would be pointless.
    auto same = levels.activeFiles.find(ReuseKey(entry));
    if (same == levels.activeFiles.end() || same->second == name ||
        !TryCopyActiveLevelFile(levels, same->second, entry, path))
        return false;
    LogKit::I(Format("[QNGame] Reused active journey level file with renamed catalog entry. pending={0}, "
                     "active={1}, sourceFile={2}, targetFile={3}",
                     levels.remote.version, levels.activeVersion, same->second, name));
    return true;
}

// Missing and Invalid lead to another attempt, while Stored and NotStored end the loop in
// EnsurePendingLevelFileAsync. Only Invalid can make it refuse the version.
enum class DownloadResult {
    Missing, // or not the file that the catalog describes, e.g. while the server is being updated
    Invalid,
    NotStored,
    Stored
};

Future<DownloadResult> DownloadLevelFile(Pending levels, LevelCatalogEntry entry, std::string path)
{
    const std::string url = levels->remote.UrlOf(Trim(entry.file));
    // The size in the catalog limits the download, and MaxLevelFileBytes does so for entries that
    // state none.
    const auto maxBytes = size_t(entry.size > 0 ? entry.size : MaxLevelFileBytes);
    const std::string file = co_await DownloadRemoteBytesAsync(levels->style, url, maxBytes);
    if (file.empty())
        co_return DownloadResult::Missing;
    co_return co_await RunOnWorker([=] {
        if (!levels->isValid(file, entry, url))
        {
            sdk::KivoValue json; // Classic files have no hash; what isn't JSON is a server's error page
            // Tells a bad level from a bad download. A file that matches its hash, or is at least
            // JSON if there is no hash, is what the server means to deliver, so its content is at
            // fault.
            const bool isDescribed = entry.hash.empty() ? FromJson(file, json).error.empty()
                                                        : ValidationError(file, entry, url).empty();
            return isDescribed ? DownloadResult::Invalid : DownloadResult::Missing;
        }
        return levels->cache.Write(path, file) ? DownloadResult::Stored : DownloadResult::NotStored;
    });
}

} // namespace

Future<bool> EnsurePendingLevelFileAsync(Pending levels, LevelCatalogEntry entry)
{
    constexpr int PendingRemoteLevelFileMaxAttemptCount = 3;
    constexpr float PendingRemoteLevelFileRetryDelay = 1; // seconds

    const std::string path = levels->cache.FolderOf(levels->remote.version) + "/" + Trim(entry.file);
    const std::string what = Format("version={0}, file={1}", levels->remote.version, entry.file);
    // The lambda holds its own reference to the pending levels, which keeps them alive while the
    // worker thread uses them.
    if (co_await RunOnWorker(
            [=] { return IsReady(*levels, entry, path) || TryReuseActiveLevelFile(*levels, entry, path); }))
        co_return true;
    // The version is checked before each attempt, so also after the delay. If it has changed, the
    // loop ends without refusing the version.
    for (int attempt = 1; IsCurrentRemoteLevelConfigVersion(*levels); ++attempt)
    {
        const DownloadResult result = co_await DownloadLevelFile(levels, entry, path);
        // A file that couldn't be stored isn't requested again, because another download wouldn't
        // make the storage accept it.
        if (result == DownloadResult::Stored || result == DownloadResult::NotStored)
            co_return result == DownloadResult::Stored;
        if (attempt == PendingRemoteLevelFileMaxAttemptCount)
        {
            // Only the result of the last attempt counts: Invalid, Invalid, Missing doesn't refuse
            // the version. The files share this flag, so |= keeps what another one has set.
            levels->isRefused |= result == DownloadResult::Invalid;
            LogKit::W(Format("[QNGame] Pending {0} level file retry exhausted. {1}, attempts={2}",
                             GameStyleName(levels->style), what, attempt));
            break;
        }
        LogKit::W(Format("[QNGame] Pending {0} level file retry scheduled. {1}, attempt={2}/{3}",
                         GameStyleName(levels->style), what, attempt, PendingRemoteLevelFileMaxAttemptCount));
        // Not reached after the last attempt, so a file that fails three times waits twice, 2
        // seconds in all.
        co_await Seconds(PendingRemoteLevelFileRetryDelay);
    }
    co_return false;
}

// ---------------------------------------------------------------- all files

namespace
{

// Shared by the workers of one download. It has no lock, so they must take turns on one thread and
// may only be interrupted at a co_await.
struct Progress
{
    size_t next = 0;
    int prepared = 0;
    bool hasFailed = false;
};

Task DownloadPendingLevelFilesWorkerAsync(Pending levels, std::shared_ptr<Progress> progress)
{
    constexpr int PendingRemoteLevelProgressLogInterval = 25;
    const int count = int(levels->files.size());
    while (!progress->hasFailed && progress->next < levels->files.size())
    {
        // `next` is advanced before the worker waits, so no two workers take the same file. After
        // a failure the others finish their current file and then stop. The failed file isn't
        // counted, so `prepared` stays below the number of files.
        if (!IsCurrentRemoteLevelConfigVersion(*levels) ||
            !co_await EnsurePendingLevelFileAsync(levels, levels->files[progress->next++]))
            progress->hasFailed = true;
        else if (++progress->prepared % PendingRemoteLevelProgressLogInterval == 0 ||
                 progress->prepared == count)
            LogKit::I(Format("[QNGame] Pending {0} level files progress. version={1}, prepared={2}/{3}",
                             GameStyleName(levels->style), levels->remote.version, progress->prepared,
                             count));
    }
}

} // namespace

Future<int> DownloadAndValidatePendingLevelFilesAsync(Pending levels)
{
    constexpr size_t PendingRemoteLevelDownloadConcurrency = 4;
    auto progress = std::make_shared<Progress>();
    std::vector<Task> workers;
    // Two files get two workers. Without files none is started and the result is 0.
    for (size_t i = 0; i < std::min(PendingRemoteLevelDownloadConcurrency, levels->files.size()); ++i)
        workers.push_back(DownloadPendingLevelFilesWorkerAsync(levels, progress));
    // The count is final only when the last worker has ended, as files may still be completed
    // after another one has failed.
    co_await All(workers);
    co_return progress->prepared;
}

} // namespace game
