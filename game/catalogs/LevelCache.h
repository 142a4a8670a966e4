#pragma once

#include "game/flow/GameTypes.h"
#include <optional>
#include <string>

namespace game
{

// How far a version of levels has been downloaded, as it stands in its file.
struct LevelCatalogManifest
{
    bool isOfJourney = false; // whose catalog is a file, too; not in the manifest's file

    std::string cfg_ver;                                  // the version
    std::string state = "pending";                        // "active": it may be played
    std::string catalogVersion, catalogFile, catalogHash; // of the Journey
    int fileCount = 0;                                    // without the catalog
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

// The downloaded levels of a style, below the data folder:
//     QNGame/LevelConfigs/active_manifest.json    the version that may be played
//     QNGame/LevelConfigs/pending_manifest.json   the one that was begun last, until it may be played, too
//     QNGame/LevelConfigs/12/Level_1.bytes        a file of version 12
// It reads and writes at once, so call it from other threads, with a copy. What fails is logged.
class LevelCache
{
public:
    static constexpr const char* LevelCatalogFileName = "LevelCatalog.bytes"; // of the Journey
    static constexpr int LevelFileCount = 3;                                  // of Classic

    explicit LevelCache(ENumGameStyle style); // on the main thread

    std::string FolderOf(const std::string& version) const;
    std::string Read(const std::string& path) const; // empty: there is no such file
    bool Write(const std::string& path, const std::string& content) const;

    std::optional<LevelCatalogManifest> ReadActiveManifest() const; // none also when it isn't complete

    // Over the last one in that state. When it is active, nothing is pending any more.
    bool WriteManifest(const LevelCatalogManifest& manifest) const;

private:
    void Delete(const std::string& path) const;
    void CleanupLegacyLevelConfigCache() const;
    bool IsActiveManifestComplete(const LevelCatalogManifest& manifest) const;
    std::string ManifestPath(const std::string& state) const;

    ENumGameStyle _style;
    std::string _root; // empty: there is no data folder, and nothing is kept
};

} // namespace game
