#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "game/catalogs/LevelDownload.h"
#include <set>

namespace game
{

// A complete, valid set of levels of one game style, and where its files are.
struct LevelPackage
{
    std::string version;    // empty: the files don't state one
    bool isShipped = false; // with the game; false: downloaded
    std::string path;       // Journey: the catalog file; Classic: the folder
    int levelCount = 0;

    std::shared_ptr<const LevelCatalogConfig> catalog; // only Journey, whose levels are loaded on demand
    std::vector<std::shared_ptr<const ClassicModeData>> modes; // only Classic: Easy, Normal, Hard
};
using Levels = std::shared_ptr<const LevelPackage>;

// Base class of the level catalogs of Classic and Journey. It selects the shipped or the downloaded levels,
// whichever are newer, and downloads updates in the background.
class LevelCatalogLogic : public engine::Service
{
public:
    engine::Future<Levels> GetLevelsAsync();             // nullptr if there are no valid levels
    const Levels& Selected() const { return _selected; } // nullptr until GetLevelsAsync has selected some

    std::string CurrentConfigVersion() const;

    void TryRefreshRemoteLevelCatalog(); // downloads newer levels, if there are any

protected:
    explicit LevelCatalogLogic(ENumGameStyle style);

    // Return nullptr if the levels are invalid, which is logged.
    virtual engine::Future<Levels> LoadShipped() = 0;
    virtual engine::Future<Levels> LoadDownloaded(LevelCatalogManifest manifest) = 0;

    // Lists the files to download for a newer version. nullptr if that can't be used, which is logged.
    virtual engine::Future<std::shared_ptr<PendingLevels>> FindFiles(RemoteLevels remote) = 0;

    virtual void OnLevelsChanged() {} // after other levels were selected

    // Ignores an invalid version until the game starts again, which also fetches the remote config again.
    void Refuse(const RemoteLevels& remote) { _refused = remote.CacheKey(); }

    engine::Future<Levels> LoadActive(); // the completely downloaded levels; nullptr if there are none

private:
    // Returns the log message that explains why nothing is downloaded; empty if newer levels can be.
    std::string ReasonToSkip(const RemoteLevels& remote) const;

    engine::Future<bool> Store(LevelCatalogManifest manifest) const;
    void OnRemoteConfigFetched();
    bool Select(const Levels& levels, const RemoteLevels& remote); // true: the selection has changed

    engine::Task RefreshRemoteLevelCatalogAsync(RemoteLevels remote);
    engine::Future<Levels> DownloadAndActivateRemoteLevelCatalogAsync(RemoteLevels remote);

    const ENumGameStyle _style;
    Levels _selected;
    std::string _cacheKey; // RemoteLevels::CacheKey at the time of the selection
    std::string _refused;  // RemoteLevels::CacheKey of an invalid version
    std::string _skipped;  // the last result of ReasonToSkip, which is only logged when it changes
    std::set<std::string> _refreshing; // cache keys of the running downloads
};

} // namespace game
