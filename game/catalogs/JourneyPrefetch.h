#pragma once

#include "engine/core/Service.h"
#include "game/catalogs/Catalogs.h"
#include <functional>
#include <map>

namespace game
{

// Reads the levels that come next, one after the other, while one is played. Up to 30 of them wait in memory.
class JourneyPrefetch : public engine::Service
{
public:
    using Level = JourneyLevelCatalogLogic::Level;

    explicit JourneyPrefetch(std::function<engine::Later<Level>(int)> load) : _load(std::move(load)) {}

    void PrefetchNextLevelData(int currentLevel);

    Level TakePrefetchedLevelData(int level);       // null: it isn't here
    void CancelPrefetchIfResolvingLevel(int level); // the player needs it at once
    void ClearPrefetchedLevelData();                // the levels are others now

private:
    engine::Task Refill();

    bool IsLevelInPrefetchWindow(int level) const;
    int FindNextPrefetchLevelId() const; // 0: all are here
    void MovePrefetchWindow(int currentLevel);

    const std::function<engine::Later<Level>(int)> _load;
    std::map<int, Level> _levels;
    int _current = 0;  // the level that was begun last
    int _loading = 0;  // 0: none
    int _consumed = 0; // levels that were taken since the last refill
    engine::Task _refill;
};

} // namespace game
