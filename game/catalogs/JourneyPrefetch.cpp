/*
 * Keeps a window of upcoming Journey levels in memory, filled by a single background task.
 * Starting or taking a level moves the window and drops what falls outside it. The refill task
 * looks up the lowest missing level anew in each round, so it follows a moved window without a
 * restart. Refills come in batches: after one is complete, the next waits until enough levels were
 * taken.
 */
#include "game/catalogs/JourneyPrefetch.h"

#include "engine/values/Format.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"

namespace game
{

static constexpr int PrefetchMaxCachedLevelCount = 30;
static constexpr int PrefetchRefillConsumedThreshold = 20;

bool JourneyPrefetch::IsLevelInPrefetchWindow(int level) const
{
    // With _current at 5, the window covers the levels 6 to 35. The current level itself is
    // outside.
    return level > _current && level - _current <= PrefetchMaxCachedLevelCount;
}

int JourneyPrefetch::FindNextPrefetchLevelId() const
{
    for (int level = _current + 1; IsLevelInPrefetchWindow(level); ++level)
        if (!_levels.contains(level))
            return level;
    return 0;
}

void JourneyPrefetch::MovePrefetchWindow(int currentLevel)
{
    _current = currentLevel;
    std::erase_if(_levels, [this](const auto& level) { return !IsLevelInPrefetchWindow(level.first); });
}

void JourneyPrefetch::PrefetchNextLevelData(int currentLevel)
{
    if (currentLevel < 1)
        return;
    MovePrefetchWindow(currentLevel);
    // Between refills, with 1 to 19 levels taken and some still cached, nothing is loaded.
    const bool isDue = _levels.empty() || _consumed == 0 || _consumed >= PrefetchRefillConsumedThreshold;
    if (isDue && FindNextPrefetchLevelId() && !_refill.Running())
        _refill = Refill();
}

// Seconds to wait before the next attempt to load a level. After five retries there is a longer cooldown.
static float PauseAfter(int failures, int level)
{
    constexpr int PrefetchMaxRetryCount = 5;
    constexpr int PrefetchRetryDelayMilliseconds = 3000, PrefetchRetryCooldownMilliseconds = 60000;
    // Failures 1 to 5 give the remainders 1 to 5 and a pause of 3 seconds. The sixth gives 0 and a
    // pause of 60 seconds, and the seventh counts as retry 1 again.
    if (int retry = failures % (PrefetchMaxRetryCount + 1))
    {
        LogKit::W(Format("[QNGame] Prefetch Journey level data failed. level={0}, retry={1}/{2}, delay={3}ms",
                         level, retry, PrefetchMaxRetryCount, PrefetchRetryDelayMilliseconds));
        return PrefetchRetryDelayMilliseconds / 1000.f;
    }
    LogKit::W(Format("[QNGame] Prefetch Journey level data retry limit reached. level={0}, cooldown={1}ms",
                     level, PrefetchRetryCooldownMilliseconds));
    return PrefetchRetryCooldownMilliseconds / 1000.f;
}

Task JourneyPrefetch::Refill()
{
    LogKit::I(Format("[QNGame] Journey level prefetch refill begin. current={0}, cached={1}, max={2}",
                     _current, _levels.size(), PrefetchMaxCachedLevelCount));
    int failures = 0;
    while ((_loading = FindNextPrefetchLevelId()))
    {
        const int next = _loading;
        const Level level = co_await _load(next);
        if (!level)
        {
            // _loading stays set during the pause, so a request for this level also cancels a
            // waiting retry.
            co_await Seconds(PauseAfter(++failures, next));
            continue;
        }
        failures = 0;
        if (!IsLevelInPrefetchWindow(next)) // the player has started a later level
        {
            LogKit::I(Format("[QNGame] Discard stale prefetched Journey level data. level={0}, current={1}",
                             next, _current));
            continue;
        }
        _levels[next] = level;
        LogKit::I(
            Format("[QNGame] Prefetched Journey level data. level={0}, cached={1}, source={2}, version={3}",
                   next, _levels.size(), level->configSource, level->configVersion));
    }
    // Reached only when the window is full; a stopped refill leaves the count as it was.
    _consumed = 0;
    LogKit::I(Format("[QNGame] Journey level prefetch refill end. current={0}, cached={1}", _current,
                     _levels.size()));
}

JourneyPrefetch::Level JourneyPrefetch::TakePrefetchedLevelData(int level)
{
    const auto found = _levels.find(level);
    if (found == _levels.end())
        return nullptr;
    // The copy must come before MovePrefetchWindow, which makes this level the current one and so
    // erases its entry.
    const Level taken = found->second;
    ++_consumed;
    MovePrefetchWindow(level);
    LogKit::I(
        Format("[QNGame] Use prefetched Journey level data. level={0}, cached={1}, consumedSinceRefill={2}",
               level, _levels.size(), _consumed));
    if (_consumed >= PrefetchRefillConsumedThreshold)
        PrefetchNextLevelData(level);
    return taken;
}

void JourneyPrefetch::CancelPrefetchIfResolvingLevel(int level)
{
    if (level != _loading)
        return;
    _refill.Stop();
    _loading = 0;
    LogKit::I(Format("[QNGame] Cancel Journey level prefetch because active load needs same level. level={0}",
                     level));
}

void JourneyPrefetch::ClearPrefetchedLevelData()
{
    // The task is stopped before the levels are cleared, so that a load still under way can't add
    // a level of the old selection afterwards.
    _refill.Stop();
    _levels.clear();
    _loading = _consumed = 0;
}

} // namespace game
