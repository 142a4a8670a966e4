/*
 * Manages the stock of one kind of prop, its unlock and its daily ad chances. The table Kinds
 * supplies what differs between kinds, and prices, counts and levels are looked up in the remote
 * config on use. The ways of adding props all end in Add, while Use takes from the stock. Changes
 * to the count, the free use or the ad chances are written to local storage before the kind's
 * event is dispatched, so listeners can read the new state.
 */
#include "game/player/GameProp.h"

#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/utility/Time.h"
#include "game/player/EventDefines.h"
#include "game/player/InGameData.h"
#include "game/player/PrefsDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"

namespace game
{

using enum PropConfig::PropType;

// The pointers to members name a config field without holding its value, so a refreshed config
// takes effect at the next read.
struct GameProp::Kind
{
    PropConfig::PropType type;
    const char* keyName; // its part of the storage keys
    std::string name;
    int defaultCount;
    Event<> changed;
    int RemoteEconomyConfig::* price;
    int RemotePropAddConfig::* buyCount;
    int RemotePropAddConfig::* dailyFreeAdChance;
    int RemoteJourneyConfig::* unlockLevel;
    std::optional<ENumGameStyle> unlocksIn; // the unlock is announced only in this game style
};

using Economy = RemoteEconomyConfig;
using PropAdd = RemotePropAddConfig;
using Journey = RemoteJourneyConfig;

// Each type passed to the constructor needs a row here, because the search result is dereferenced
// without a check for the end.
const GameProp::Kind GameProp::Kinds[] = {
    {Hint, "Hint", "hint", 3, EventDefines::OnHintChange, &Economy::hint_price, &PropAdd::hint_count,
     &PropAdd::hint_chance, &Journey::hint_unlock, std::nullopt},
    {Undo, "Undo", "undo", 5, EventDefines::OnUndoChange, &Economy::undo_price, &PropAdd::undo_count,
     &PropAdd::undo_chance, &Journey::undo_unlock, ENumGameStyle::Journey},
    {Hammer, "Hammer", "hammer", 3, EventDefines::OnHammerChange, &Economy::hammer_price,
     &PropAdd::hammer_count, &PropAdd::hammer_chance, &Journey::hammer_unlock, std::nullopt},
    {Shuffle, "Shuffle", "shuffle", 3, EventDefines::OnShuffleChange, &Economy::shuffle_price,
     &PropAdd::shuffle_count, &PropAdd::shuffle_chance, &Journey::shuffle_unlock, ENumGameStyle::Classic},
};

// A long long, because std::clamp in Add needs its three arguments to be of one type.
static constexpr long long MaxCount = 9999;

// Key reads _kind, so _kind must stay declared before the other members: members are initialized
// in order of declaration.
GameProp::GameProp(PropConfig::PropType type)
    : _kind(&*std::ranges::find(Kinds, type, &Kind::type)),
      _count(App::LocalStorage->GetCount(Key(PrefsDefines::HasProp), _kind->defaultCount)),
      _hasGuideFreeUse(App::LocalStorage->GetData(Key(PrefsDefines::PropGuideFreeUse), false))
{
    int chance = RemoteConfigManager::Instance().propAdd.*_kind->dailyFreeAdChance;
    int left = App::LocalStorage->GetData(Key(PrefsDefines::PropDailyFreeAdLeftCount), chance);
    // The saved rest can't exceed the present config: 3 saved with a chance of 1 leaves 1.
    // Negative values become 0.
    _dailyFreeAdLeftCount = std::max(std::min(left, chance), 0);
}

PropConfig::PropType GameProp::PropType() const
{
    return _kind->type;
}
const std::string& GameProp::PropName() const
{
    return _kind->name;
}
const Event<>& GameProp::Changed() const
{
    return _kind->changed;
}
int GameProp::CoinPrice() const
{
    // TrySpendCoin refuses a price of 0, so a config value of 0 or less sells the prop for 1 coin.
    return std::max(RemoteConfigManager::Instance().economy.*_kind->price, 1);
}
int GameProp::GameBuyCount() const
{
    return RemoteConfigManager::Instance().propAdd.*_kind->buyCount;
}

std::string GameProp::Key(const char* pattern) const
{
    return Format(pattern, _kind->keyName);
}

void GameProp::NotifyChanged() const
{
    App::Event->DispatchEvent(Changed());
}

// ---- Adding

void GameProp::Add(int count, const std::string& scene, const std::string& path, const std::string& subPath)
{
    // 0LL makes the sum a long long, so it can't overflow before the clamp. 9990 owned plus 20
    // gives 9999.
    _count = int(std::clamp(0LL + _count + count, 0LL, MaxCount));
    App::LocalStorage->SetData(Key(PrefsDefines::HasProp), _count);
    App::LocalStorage->Save(); // at once: the player may have paid for it
    NotifyChanged();
    StatisticsManager::LogEarnVirtualCurrency(PropName(), path, count, _count, scene, subPath);
}

void GameProp::LevelRewardAdd(int count)
{
    LogKit::I(Format("LevelRewardAdd {0}: {1}", PropName(), count));
    Add(count, "JourneyRewardView", "rewards", "");
}

void GameProp::GameBuyAdd(const std::string& scene)
{
    Add(GrantedCount("GameBuyAdd"), scene, "buy", "level");
}

void GameProp::GameAdsAdd()
{
    // An ad gives as many props as a purchase. The daily chance isn't touched here;
    // TryUseDailyFreeAdChance takes it.
    Add(GrantedCount("GameAdsAdd"), "GameBuyItemView", "ads", "level");
}

void GameProp::ReliveAdd(const std::string& path, int count)
{
    LogKit::I(Format("ReliveAdd {0}: {1}", PropName(), count));
    Add(count, "ReliveView", path, "revive");
}

// At least 1, even if the remote config says 0: the player has paid.
int GameProp::GrantedCount(const char* action) const
{
    int count = GameBuyCount();
    if (count <= 0)
        LogKit::W(Format("{0} {1} count invalid: {2}", action, PropName(), count));
    count = std::max(count, 1);
    LogKit::I(Format("{0} {1}: {2}", action, PropName(), count));
    return count;
}

void GameProp::Use(int count, const std::string& path)
{
    // A free use covers the whole call, whatever the count, and is not reported as spending.
    if (_hasGuideFreeUse)
    {
        _hasGuideFreeUse = false;
        App::LocalStorage->SetData(Key(PrefsDefines::PropGuideFreeUse), false);
    }
    else
    {
        // Stops at 0: using 3 with 1 owned leaves 0, and the caller isn't told.
        _count = std::max(_count - count, 0);
        App::LocalStorage->SetData(Key(PrefsDefines::HasProp), _count);
        StatisticsManager::LogSpendVirtualCurrency(PropName(), path, count, _count, "GameSceneView");
    }
    App::LocalStorage->Save();
    NotifyChanged();
}

// ---- Unlocking and the free first use

void GameProp::SetGuideFreeUse()
{
    if (_hasGuideFreeUse)
        return;
    _hasGuideFreeUse = true;
    // Save is not called here; CheckUnlockShow does that once, after all its changes.
    App::LocalStorage->SetData(Key(PrefsDefines::PropGuideFreeUse), true);
    NotifyChanged();
}

int GameProp::GetUnlockJourneyLevel() const
{
    return RemoteConfigManager::Instance().journey.*_kind->unlockLevel;
}

bool GameProp::CheckUnlockCondition() const
{
    // An unlock level of 4 is reached once BPlay returns 3.
    return StatisticsManager::BPlay() + 1 >= GetUnlockJourneyLevel();
}

void GameProp::ForceHasShowUnlockTip()
{
    App::LocalStorage->SetData(Key(PrefsDefines::UnlockProp), true);
}

bool GameProp::CheckUnlockShow()
{
    const std::string shown = Key(PrefsDefines::UnlockProp);
    if (App::LocalStorage->GetData(shown, false) || !CheckUnlockCondition())
        return false;
    const auto& game = InGameData::Running();
    // Returns before anything is marked, so the announcement stays pending until a fitting game
    // runs: Journey for Undo, Classic for Shuffle. Hint and Hammer don't need a running game.
    if (_kind->unlocksIn && (!game || game->GameStyle != _kind->unlocksIn))
        return false;
    ProcessFirstAddStatistics();
    // Marked before SetGuideFreeUse dispatches its event, so a listener that asks again gets
    // false.
    App::LocalStorage->SetData(shown, true);
    SetGuideFreeUse();
    App::LocalStorage->Save();
    return true;
}

void GameProp::ProcessFirstAddStatistics() const
{
    const std::string isFirst = Key(PrefsDefines::FirstAddProp);
    if (!App::LocalStorage->GetData(isFirst, true))
        return;
    // The starting stock comes from the default in the constructor and not through Add, so its
    // report is made here, once.
    StatisticsManager::LogEarnVirtualCurrency(PropName(), "initial", _kind->defaultCount, _count,
                                              "GameSceneView", "");
    App::LocalStorage->SetData(isFirst, false);
}

// ---- Daily free ads

void GameProp::RefreshDailyFreeAdToday()
{
    const RemotePropAddConfig& config = RemoteConfigManager::Instance().propAdd;
    if (!config.enable)
    {
        // The check avoids a write and an event on each call while the ads are off. The stored
        // date stays as it is.
        if (_dailyFreeAdLeftCount != 0)
            SetDailyFreeAdLeftCount(0);
        return;
    }
    const std::tm now = Utility::Time::Now();
    // One comparable number per day: tm_year 125, tm_mon 2 and tm_mday 7 give 20250307, as tm_year
    // counts from 1900 and tm_mon from 0.
    const int today = (now.tm_year + 1900) * 10000 + (now.tm_mon + 1) * 100 + now.tm_mday;
    const std::string date = Key(PrefsDefines::PropDailyFreeAdDate);
    if (App::LocalStorage->GetData(date, 0) == today)
        return;
    // Stored before the count changes, so a listener that calls this method again returns early.
    App::LocalStorage->SetData(date, today);
    SetDailyFreeAdLeftCount(std::max(config.*_kind->dailyFreeAdChance, 0));
}

bool GameProp::TryUseDailyFreeAdChance()
{
    if (_dailyFreeAdLeftCount <= 0)
        return false;
    // Each call takes one chance, so call it once per ad.
    SetDailyFreeAdLeftCount(_dailyFreeAdLeftCount - 1);
    return true;
}

void GameProp::SetDailyFreeAdLeftCount(int count)
{
    _dailyFreeAdLeftCount = count;
    App::LocalStorage->SetData(Key(PrefsDefines::PropDailyFreeAdLeftCount), count);
    NotifyChanged();
}

} // namespace game
