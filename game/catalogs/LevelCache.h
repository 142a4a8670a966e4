#pragma once

#include "game/player/GameTypes.h"
#include <optional>
#include <string>

namespace game
{

// The download state of one version of the levels, saved as a JSON file.
struct LevelCatalogManifest
{
    bool isOfJourney = false; // false: Classic, which has no catalog file; not saved

    std::string cfg_ver;                                  // version of the levels
    std::string state = "pending";                        // "active" when the download is complete
    std::string catalogVersion, catalogFile, catalogHash; // only Journey
    int fileCount = 0;                                    // level files, without the catalog
    int downloadedCount = 0;
    bool completed = false;
    std::string updatedAtUtc;

    void Fields(auto& field)
    {
        field("cfg_ver", cfg_ver), field("state", state);
        if (isOfJourney)
        {
            field("catalogVersion", catalogVersion), field("levelCount", fileCount);
            field("catalogFile", catalogFile), field("catalogHash", catalogHash);
        }
        else
            field("fileCount", fileCount);
        field("downloadedCount", downloadedCount), field("completed", completed);
        field("updatedAtUtc", updatedAtUtc);
    }
};

// Disk cache for the downloaded levels of one game style, below the data folder:
//     QNGame/LevelConfigs/active_manifest.json    the version in use
//     QNGame/LevelConfigs/pending_manifest.json   the latest download, until it is complete
//     QNGame/LevelConfigs/12/Level_1.bytes        a file of version 12
// These are the paths of the Journey; Classic has the same in QNGame/ClassicLevelConfigs.
// Its functions block, so call them on worker threads, on a copy of the cache. Errors are logged.
class LevelCache
{
public:
    static constexpr const char* LevelCatalogFileName = "LevelCatalog.bytes"; // only Journey
    static constexpr int LevelFileCount = 3;                                  // only Classic: one per mode

    explicit LevelCache(ENumGameStyle style); // only on the main thread

    // Whether levels can be stored: the device has a data folder, and enough free space to save the player's
    // progress as well.
    bool HasRoom() const;

    std::string FolderOf(const std::string& version) const;
    std::string Read(const std::string& path) const;                       // empty if the file can't be read
    bool Write(const std::string& path, const std::string& content) const; // false if that failed

    std::optional<LevelCatalogManifest> ReadActiveManifest() const; // nullopt if missing or incomplete

    // Replaces the manifest of the same state. An active one also deletes the pending one.
    bool WriteManifest(const LevelCatalogManifest& manifest) const;

private:
    void Delete(const std::string& path) const;
    void CleanupLegacyLevelConfigCache() const;
    bool IsActiveManifestComplete(const LevelCatalogManifest& manifest) const;
    std::string ManifestPath(const std::string& state) const;

    ENumGameStyle _style;
    std::string _dataFolder; // empty: the device has none, so nothing is cached
    std::string _root;
};

} // namespace game
