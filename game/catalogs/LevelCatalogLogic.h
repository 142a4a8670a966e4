#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "game/catalogs/LevelDownload.h"
#include <set>

namespace game
{

// Levels that can be played, and where they are.
struct LevelPackage
{
    std::string version;    // empty: they tell none
    bool isShipped = false; // with the game; otherwise they were downloaded
    std::string path;       // of the Journey's catalog, or of the folder
    int levelCount = 0;

    std::shared_ptr<const LevelCatalogConfig> catalog; // of the Journey: its levels are read one by one
    std::vector<std::shared_ptr<const ClassicModeData>> modes; // of Classic: Easy, Normal, Hard
};
using Levels = std::shared_ptr<const LevelPackage>;

// What both styles do with their levels: they play the shipped or the downloaded ones, whichever are newer,
// and fetch newer ones while the game goes on.
class LevelCatalogLogic : public engine::Service
{
public:
    engine::Later<Levels> GetLevelsAsync();          // null when there are none that can be played
    const Levels& Chosen() const { return _chosen; } // null before the first choice

    std::string CurrentConfigVersion() const;

    void TryRefreshRemoteLevelCatalog(); // fetches newer levels, if there are any

protected:
    explicit LevelCatalogLogic(ENumGameStyle style);

    // Null, which is logged, when they can't be used.
    virtual engine::Later<Levels> LoadShipped() = 0;
    virtual engine::Later<Levels> LoadDownloaded(LevelCatalogManifest manifest) = 0;

    // What there is to fetch of a newer version. Null, which is logged, when it is of no use.
    virtual engine::Later<std::shared_ptr<PendingLevels>> FindFiles(RemoteLevels remote) = 0;

    virtual void OnLevelsChanged() {}

    engine::Later<Levels> LoadActive(); // what was downloaded and may be played

private:
    engine::Later<bool> Store(LevelCatalogManifest manifest) const;
    void OnRemoteConfigFetched();
    bool Choose(const Levels& levels, const RemoteLevels& remote); // true: there are others now

    engine::Task RefreshRemoteLevelCatalogAsync(RemoteLevels remote);
    engine::Later<Levels> DownloadAndActivateRemoteLevelCatalogAsync(RemoteLevels remote);

    const ENumGameStyle _style;
    Levels _chosen;
    std::string _cacheKey;             // of the remote configuration under which they were chosen
    std::set<std::string> _refreshing; // the keys for which newer ones are being fetched
};

} // namespace game
