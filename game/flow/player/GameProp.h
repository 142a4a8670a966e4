#pragma once

#include "framework/core/Names.h"
#include "framework/events/EventKit.h"
#include "game/flow/player/PropConfig.h"
#include <string>

namespace game
{

// A kind of prop, and how many of it the player owns. All four work alike; one table holds their differences.
class GameProp
{
public:
    explicit GameProp(PropConfig::PropType type); // as the player left it

    PropConfig::PropType PropType() const;
    const std::string& PropName() const; // for analytics
    int Count() const { return _count; }
    int CoinPrice() const;
    int GameBuyCount() const; // that one purchase gives

    // ---- Getting some
    void Add(int count, const std::string& scene, const std::string& path, const std::string& subPath);
    void LevelRewardAdd(int count);
    void GameBuyAdd(const std::string& scene);
    void GameAdsAdd();
    void ReliveAdd(const std::string& path, int count);

    void Use(int count, const std::string& path); // a pending free use goes first

    // ---- The first one is free to try, once it is unlocked
    bool HasGuideFreeUse() const { return _hasGuideFreeUse; }
    void SetGuideFreeUse();
    bool CheckUnlockCondition() const;
    int GetUnlockJourneyLevel() const;
    void ForceHasShowUnlockTip(); // as if the player had been told
    bool CheckUnlockShow();       // true: it was unlocked just now, and the player is told

    // ---- Some for an advertisement, each day
    int DailyFreeAdLeftCount() const { return _dailyFreeAdLeftCount; }
    void RefreshDailyFreeAdToday();
    bool TryUseDailyFreeAdChance();

private:
    struct Kind;
    static const Kind Kinds[];

    std::string Key(const char* pattern) const; // in the storage
    void Changed() const;
    int GrantedCount(const char* action) const;
    void SetDailyFreeAdLeftCount(int count);
    void ProcessFirstAddStatistics() const;

    const Kind* _kind;
    int _count;
    bool _hasGuideFreeUse;
    int _dailyFreeAdLeftCount;
};

} // namespace game
