/*
 * Runs coin movements in one pattern: the amount comes from the caller, the economy config or a
 * prop's price, CoinData checks and applies it, and StatisticsManager then logs it with the new
 * balance. A false result means that the balance is unchanged and nothing was logged.
 */
#include "game/player/CoinLogic.h"

#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include <cmath>

namespace game
{

static CoinData& Coins()
{
    return PlayerData::Instance().CoinData;
}

bool CoinLogic::TryGrantInitialCoin()
{
    LogKit::I("CoinLogic Init...");
    // The flag is set only after the coins were added. If initial_coin is 0 or less, AddCoin
    // refuses it and a later call tries again.
    if (Coins().HasGrantedInitialCoin() ||
        !TryAddCoin(RemoteConfigManager::Instance().economy.initial_coin, "GameSceneView", "initial", ""))
        return false;
    Coins().SetInitialCoinGranted(true);
    return true;
}

bool CoinLogic::TryAddCoin(int amount, const std::string& scene, const std::string& path,
                           const std::string& subPath)
{
    if (!Coins().AddCoin(amount))
        return false;
    StatisticsManager::LogEarnVirtualCurrency("coin", path, amount, Coins().Coin(), scene, subPath);
    return true;
}

bool CoinLogic::TrySpendCoin(int amount, const std::string& scene, const std::string& path)
{
    if (!Coins().TrySpendCoin(amount))
        return false;
    StatisticsManager::LogSpendVirtualCurrency("coin", path, amount, Coins().Coin(), scene);
    return true;
}

float CoinLogic::GetRewardFactor(ENumGameMode mode)
{
    const RemoteEconomyConfig& economy = RemoteConfigManager::Instance().economy;
    return mode == ENumGameMode::Hard        ? economy.hard_multiplier
           : mode == ENumGameMode::SuperHard ? economy.super_multiplier
                                             : 1;
}

int CoinLogic::CalculateLevelReward(ENumGameMode mode, bool hasAdMultiplier)
{
    const RemoteEconomyConfig& economy = RemoteConfigManager::Instance().economy;
    // Rounded to whole coins after each multiplier. With the default config a Hard level gives 3 *
    // 25 = 75, and 2 * 75 = 150 with the ad multiplier.
    float reward = std::nearbyint(GetRewardFactor(mode) * float(economy.level_reward));
    if (hasAdMultiplier)
        reward = std::nearbyint(economy.ad_multiplier * reward);
    constexpr float MaxReward = 1e9f;
    // Converting a float beyond the int range is undefined, hence the cap before the cast. NaN
    // fails the comparison and gives 0, which AddCoin then refuses.
    return reward > 0 ? int(std::min(reward, MaxReward)) : 0;
}

bool CoinLogic::TryGrantLevelReward(ENumGameMode mode, bool hasAdMultiplier)
{
    return TryAddCoin(CalculateLevelReward(mode, hasAdMultiplier), "WinMoneyView",
                      hasAdMultiplier ? "level_double" : "level_clear", "");
}

bool CoinLogic::TryGrantAdReward()
{
    return TryAddCoin(RemoteConfigManager::Instance().economy.ad_reward, "GameBuyItemView", "ads", "");
}

bool CoinLogic::TryBuyPropWithCoin(PropConfig::PropType type, const std::string& scene, bool isRevive)
{
    const GameProp* prop = PlayerData::Instance().GetProp(type);
    // CoinPrice is at least 1, so a refusal here means too few coins or no such prop, not an
    // invalid amount.
    return prop && TrySpendCoin(prop->CoinPrice(), scene, isRevive ? "revive" : prop->PropName());
}

} // namespace game
