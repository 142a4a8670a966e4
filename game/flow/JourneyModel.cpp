/*
 * Loads the Journey's gifts from a config file into a map by level, and tracks in LocalStorage
 * what the player has received. A single number records the received gifts: everything up to that
 * level counts as done, so gifts have to be handed out in ascending order. Coins waiting for their
 * animation are stored separately and don't affect the balance.
 */
#include "game/flow/JourneyModel.h"

#include "engine/assets/Data.h"
#include "engine/tasks/Future.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/resources/ResKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/CoinLogic.h"
#include "game/player/PlayerData.h"
#include "game/player/PrefsDefines.h"
#include <algorithm>

namespace game
{

using enum PropConfig::PropType;

// ---- A gift

JourneyLevelRewardData::RewardList JourneyLevelRewardData::GetRewardList() const
{
    RewardList list{{Coin, coins}, {Hint, hi}, {Hammer, ha}, {Undo, ud}};
    // Coins 100, hints 0, hammers 1 and undos 0 leave two entries: Coin 100 and Hammer 1.
    std::erase_if(list, [](const auto& reward) { return reward.second <= 0; });
    return list;
}

bool JourneyLevelRewardData::CheckCanGetReward() const
{
    // After the gift of level 10, those of level 10 and below are refused and that of level 15 is
    // still available.
    return JourneyModel::HasGetRewardLevel() < lv;
}

void JourneyLevelRewardData::SendReward() const
{
    if (!CheckCanGetReward())
        return LogKit::I(Format("JourneyRewardData has gained lv:{0}", JourneyModel::HasGetRewardLevel()));
    // GetProp gives nullptr for types that aren't props. Coins are therefore skipped in this loop
    // and added below through CoinLogic.
    for (const auto& [type, count] : GetRewardList())
        if (GameProp* prop = PlayerData::Instance().GetProp(type))
            prop->LevelRewardAdd(count);
    if (coins > 0)
        CoinLogic::TryAddCoin(coins, "JourneyRewardView", "rewards", "");
    // Recording the level is what makes a second call stop at the check above.
    JourneyModel::SetHasGetRewardLevel(lv);
}

// ---- All gifts

struct JourneyRewardData
{
    std::vector<JourneyLevelRewardData> journey_rewards;

    void Fields(auto& field) { field("journey_rewards", journey_rewards); }
};

Task JourneyModel::Init()
{
    // The flag is set before Load is called, so another call can't start a second load.
    if (!std::exchange(_isInitStarted, true))
        _init = Load();
    return _init;
}

// A missing or unreadable gift file is logged and leaves the map empty, but the levels are still
// preloaded. If two gifts name the same level, the later one in the file wins.
Task JourneyModel::Load()
{
    const std::string path = "Assets/QNGame/Bundles/Configs/Levels/journeyrewarddata.json";
    std::string text = (co_await App::Res->LoadRawTextAsync(path)).value_or("");
    JourneyRewardData data;
    if (text.empty())
        LogKit::E("JourneyRewardData Load Error!!!!!!!!");
    else if (std::string error = FromJson(text, data).error; !error.empty())
        LogKit::E("LoadJourneyRewardData Error!! msg:" + error);
    else
        for (const JourneyLevelRewardData& reward : data.journey_rewards)
            _rewards[reward.lv] = reward;

    co_await JourneyLevelCatalogLogic::InitAsync();
    for (int level : {JourneyLogic::CurrentStage(), JourneyLogic::CurrentStage() + 1})
        co_await JourneyLevelCatalogLogic::EnsureLevelDataAsync(level);
    LogKit::I("JourneyModel Init...");
}

const JourneyLevelRewardData* JourneyModel::GetLevelRewardData(int level) const
{
    auto reward = _rewards.find(level);
    return reward == _rewards.end() ? nullptr : &reward->second;
}

// With gifts at 5, 10 and 20, level 7 gives start 5 and target 10. Level 10 gives the same,
// because lower_bound includes the level itself. Level 3 gives 0 and 5, level 21 gives 20 and -1.
JourneyModel::RewardRange JourneyModel::GetStartAndTargetRewardLevel(int level) const
{
    RewardRange range;
    auto next = _rewards.lower_bound(level);
    if (next != _rewards.end())
        range.target = next->first;
    if (next != _rewards.begin())
        range.start = std::prev(next)->first;
    return range;
}

// ---- Received gifts

int JourneyModel::HasGetRewardLevel()
{
    return App::LocalStorage->GetCount(PrefsDefines::JourneyRewardLevel);
}

void JourneyModel::SetHasGetRewardLevel(int level)
{
    if (level <= HasGetRewardLevel())
        return;
    App::LocalStorage->SetData(PrefsDefines::JourneyRewardLevel, level);
    App::LocalStorage->Save();
}

int JourneyModel::RewardCoinFlyAmount()
{
    return App::LocalStorage->GetCount(PrefsDefines::JourneyRewardCoinFlyAmount);
}

static void SetRewardCoinFlyAmount(int amount)
{
    App::LocalStorage->SetData(PrefsDefines::JourneyRewardCoinFlyAmount, amount);
    App::LocalStorage->Save();
}

void JourneyModel::AddRewardCoinFlyAmount(int amount)
{
    // Amounts add up until they are taken: 50 waiting and 30 new coins make 80.
    if (amount > 0)
        SetRewardCoinFlyAmount(RewardCoinFlyAmount() + amount);
}

int JourneyModel::TakeRewardCoinFlyAmount()
{
    int amount = RewardCoinFlyAmount();
    if (amount > 0)
        SetRewardCoinFlyAmount(0);
    return amount;
}

} // namespace game
