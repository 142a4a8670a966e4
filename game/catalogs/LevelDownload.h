#pragma once

#include "engine/tasks/Future.h"
#include "game/catalogs/LevelCache.h"
#include "game/catalogs/LevelData.h"
#include <functional>
#include <map>
#include <vector>

// Downloads levels from the content server. Each complete file stays in the cache, so an interrupted
// download continues where it stopped.
namespace game
{

// URL and version of the levels of a game style on the content server.
struct RemoteLevels
{
    std::string status = "ready"; // or why there is nothing to download, such as "disabled"
    std::string prefix;           // base URL
    std::string version;          // empty if missing or not a valid folder name

    bool CanBeUsed() const { return status == "ready"; }
    std::string CacheKey() const { return (CanBeUsed() ? "remote:" : "local:") + version; }
    std::string UrlOf(const std::string& file) const;
};

// From the current remote config.
RemoteLevels GetRemoteLevels(ENumGameStyle style);

// A version of the levels that is being downloaded.
struct PendingLevels
{
    ENumGameStyle style;
    RemoteLevels remote;
    std::vector<LevelCatalogEntry> files;
    LevelCatalogManifest manifest;

    // Validates the content of a file and logs errors. Called on worker threads.
    std::function<bool(const std::string& file, const LevelCatalogEntry& entry, const std::string& path)>
        isValid;

    // Files of the active version with the right content are copied, not downloaded.
    std::string activeVersion;                      // empty: nothing is copied
    std::map<std::string, std::string> activeFiles; // file names by ReuseKey

    bool isRefused = false; // the server sent an invalid file, so it is no use to download this version again

    LevelCache cache{style};
};

// Equal for files with the same content. Empty if the entry has no size or no hash.
std::string ReuseKey(const LevelCatalogEntry& entry);

// Returns an empty string if the request fails or the file is longer than `maxBytes`, which is logged.
engine::Future<std::string> DownloadRemoteBytesAsync(ENumGameStyle style, std::string url, size_t maxBytes);

// Returns the number of valid files in the cache. Stops after the first file that can't be downloaded.
engine::Future<int> DownloadAndValidatePendingLevelFilesAsync(std::shared_ptr<PendingLevels> levels);

// Makes sure that a file is in the cache: copies or downloads it if necessary. False if that fails.
engine::Future<bool> EnsurePendingLevelFileAsync(std::shared_ptr<PendingLevels> levels,
                                                 LevelCatalogEntry entry);

} // namespace game
