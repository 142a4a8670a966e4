#pragma once

#include "framework/core/UsingEngine.h"
#include "framework/events/EventKit.h"
#include "game/player/PropConfig.h"
#include <string>

namespace game
{

// One kind of prop (booster), and how many of it the player owns. The kinds differ only in the table Kinds.
class GameProp
{
public:
    explicit GameProp(PropConfig::PropType type); // loads the saved count

    PropConfig::PropType PropType() const;
    const std::string& PropName() const; // "hint", for analytics and text keys
    const Event<>& Changed() const;      // sent when its count, free use or free ads have changed
    int Count() const { return _count; }
    int CoinPrice() const;
    int GameBuyCount() const; // props per purchase

    // ---- Adding props
    void Add(int count, const std::string& scene, const std::string& path, const std::string& subPath);
    void LevelRewardAdd(int count);
    void GameBuyAdd(const std::string& scene);
    void GameAdsAdd();
    void ReliveAdd(const std::string& path, int count);

    void Use(int count, const std::string& path); // a pending free use is consumed first

    // ---- Unlocking. After it, the first use is free.
    bool HasGuideFreeUse() const { return _hasGuideFreeUse; }
    void SetGuideFreeUse();
    bool CheckUnlockCondition() const;
    int GetUnlockJourneyLevel() const; // a stage number, counted over all games, not only the Journey
    void ForceHasShowUnlockTip();      // marks the unlock as announced, without a popup
    bool CheckUnlockShow();            // true once: announce that it is unlocked

    // ---- Free props for watching an ad, limited per day
    int DailyFreeAdLeftCount() const { return _dailyFreeAdLeftCount; }
    void RefreshDailyFreeAdToday(); // renews them if the date has changed
    bool TryUseDailyFreeAdChance();

private:
    struct Kind;
    static const Kind Kinds[];

    std::string Key(const char* pattern) const; // the storage key for this prop
    void NotifyChanged() const;
    int GrantedCount(const char* action) const;
    void SetDailyFreeAdLeftCount(int count);
    void ProcessFirstAddStatistics() const;

    const Kind* _kind;
    int _count;
    bool _hasGuideFreeUse;
    int _dailyFreeAdLeftCount;
};

} // namespace game
