#pragma once

#include "engine/core/Later.h"
#include "game/catalogs/LevelCache.h"
#include "game/catalogs/LevelData.h"
#include <map>
#include <vector>

// Fetches levels from the content server. Each file that has come stays in the cache, whatever becomes of the
// rest, and is not fetched again.
namespace game
{

// Where newer levels of a style are.
struct RemoteLevels
{
    std::string status = "ready"; // or why they can't be used: "disabled"
    std::string prefix;
    std::string version; // empty when it is none, or can't be the name of a folder

    bool CanBeUsed() const { return status == "ready"; }
    std::string CacheKey() const { return (CanBeUsed() ? "remote:" : "local:") + version; }
    std::string UrlOf(const std::string& file) const;
};

// As the remote configuration says at this moment.
RemoteLevels GetRemoteLevels(ENumGameStyle style);

// A version that is being downloaded.
struct PendingLevels
{
    ENumGameStyle style;
    RemoteLevels remote;
    std::vector<LevelCatalogEntry> files;
    LevelCatalogManifest manifest;

    // Says whether that file can be played, and logs why not. Called from other threads.
    bool (*isValid)(const std::string& file, const LevelCatalogEntry& entry, const std::string& path);

    // Names of the files of the version in use, by their ReuseKey. A file that is there, too, is copied.
    std::string activeVersion;
    std::map<std::string, std::string> activeFiles;

    LevelCache cache{style};
};

std::string ReuseKey(const LevelCatalogEntry& entry); // equal for files with the same content; empty: unknown

// Empty when there is no such file, or a longer one than that; this is logged.
engine::Later<std::string> DownloadRemoteBytesAsync(ENumGameStyle style, std::string url, size_t mostBytes);

// Gives how many files are ready now. The first that can't be had ends it.
engine::Later<int> DownloadAndValidatePendingLevelFilesAsync(std::shared_ptr<const PendingLevels> levels);

// One of them: it is there already, or it is copied or downloaded.
engine::Later<bool> EnsurePendingLevelFileAsync(std::shared_ptr<const PendingLevels> levels,
                                                LevelCatalogEntry entry);

} // namespace game
