#pragma once

#include "framework/core/Singleton.h"
#include "game/player/PropConfig.h"
#include <map>
#include <vector>

namespace game
{

// A gift that the player gets after completing level `lv`.
struct JourneyLevelRewardData
{
    int lv = 0;
    int hi = 0, ha = 0, ud = 0; // hints, hammers, undos
    int coins = 0;

    using RewardList = std::vector<std::pair<PropConfig::PropType, int>>;
    RewardList GetRewardList() const; // in display order, without empty entries
    bool CheckCanGetReward() const;   // false: already received
    void SendReward() const;          // adds it to the player's props and coins, only once

    void Fields(auto& field)
    {
        field("lv", lv), field("hi", hi), field("ha", ha), field("ud", ud), field("coins", coins);
    }
};

// The gifts of the Journey, and which of them the player has received. Level data is in Catalogs.h.
class JourneyModel : public Singleton<JourneyModel>
{
public:
    // Loads the gifts and preloads the next levels. The first call starts loading; all calls return the same
    // task. Await it before using the gifts.
    Task Init();

    const JourneyLevelRewardData* GetLevelRewardData(int level) const; // nullptr: no gift after that level

    // The level of the last gift before `level` (0: none), and that of the next gift at or after it.
    struct RewardRange
    {
        int start = 0, target = -1; // -1: no gift is left
    };
    RewardRange GetStartAndTargetRewardLevel(int level) const;

    // Up to this level, gifts were received and the progress bar was animated.
    static int HasGetRewardLevel();
    static void SetHasGetRewardLevel(int level); // ignores lower levels

    // Coins that are already in the balance, but still to be animated on the Journey page.
    static int RewardCoinFlyAmount();
    static void AddRewardCoinFlyAmount(int amount);
    static int TakeRewardCoinFlyAmount(); // returns the amount and resets it to 0

private:
    Task Load();

    Task _init;
    bool _isInitStarted = false;
    std::map<int, JourneyLevelRewardData> _rewards; // by level
};

} // namespace game
