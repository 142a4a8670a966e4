#pragma once

#include "framework/core/Singleton.h"
#include "game/flow/player/PropConfig.h"
#include <map>
#include <vector>

namespace game
{

// A gift on the way: what the player gets after that level.
struct JourneyLevelRewardData
{
    int lv = 0;
    int hi = 0, ha = 0, ud = 0; // hints, hammers, undos
    int coins = 0;

    using RewardList = std::vector<std::pair<PropConfig::PropType, int>>;
    RewardList GetRewardList() const; // in the order in which they show
    bool CheckCanGetReward() const;   // the player doesn't have it yet
    void SendReward() const;          // once

    void Fields(auto& field)
    {
        field("lv", lv), field("hi", hi), field("ha", ha), field("ud", ud), field("coins", coins);
    }
};

// The gifts of the Journey, and how many of them the player has. The levels themselves are in Catalogs.h.
class JourneyModel : public Singleton<JourneyModel>
{
public:
    // Reads the gifts, and the levels that are played next. Whatever shows them waits for it; the first call
    // begins.
    Task Init();

    const JourneyLevelRewardData* GetLevelRewardData(int level) const; // none: there is no gift after it

    // The levels of the last gift before this one (0: there was none), and of the next at or after it.
    struct Stretch
    {
        int start = 0, target = -1; // -1: no gift is left
    };
    Stretch GetStartAndTargetRewardLevel(int level) const;

    // The level up to which gifts were given, and the progress shown.
    static int HasGetRewardLevel();
    static void SetHasGetRewardLevel(int level); // never back

    // Coins that the player has already, and that still want to be seen flying into the page's counter.
    static int RewardCoinFlyAmount();
    static void AddRewardCoinFlyAmount(int amount);
    static int TakeRewardCoinFlyAmount(); // gives them, and keeps none: ClearRewardCoinFlyAmount

private:
    Task Load();

    Task _init;
    bool _hasBegun = false;
    std::map<int, JourneyLevelRewardData> _rewards; // by level
};

} // namespace game
