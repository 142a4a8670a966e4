#pragma once

#include "engine/tree/Service.h"
#include "game/catalogs/Catalogs.h"
#include <functional>
#include <map>

namespace game
{

// Preloads the next Journey levels, one at a time, while the player is in a level. Keeps up to 30 in memory.
class JourneyPrefetch : public engine::Service
{
public:
    using Level = JourneyLevelCatalogLogic::Level;

    explicit JourneyPrefetch(std::function<engine::Future<Level>(int)> load) : _load(std::move(load)) {}

    void PrefetchNextLevelData(int currentLevel);

    Level TakePrefetchedLevelData(int level);       // nullptr: not preloaded
    void CancelPrefetchIfResolvingLevel(int level); // when the caller loads this level itself
    void ClearPrefetchedLevelData();                // when other levels were selected

private:
    engine::Task Refill();

    bool IsLevelInPrefetchWindow(int level) const;
    int FindNextPrefetchLevelId() const; // 0: all are loaded
    void MovePrefetchWindow(int currentLevel);

    const std::function<engine::Future<Level>(int)> _load;
    std::map<int, Level> _levels;
    int _current = 0;  // level that was started last
    int _loading = 0;  // level that is being loaded; 0: none
    int _consumed = 0; // levels taken since the last refill
    engine::Task _refill;
};

} // namespace game
