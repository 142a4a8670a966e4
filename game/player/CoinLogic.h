#pragma once

#include "game/player/GameTypes.h"
#include "game/player/PropConfig.h"
#include <string>

// All coin transactions. Each is reported to analytics.
namespace game::CoinLogic
{

bool TryGrantInitialCoin(); // once per player
bool TryAddCoin(int amount, const std::string& scene, const std::string& path, const std::string& subPath);
bool TrySpendCoin(int amount, const std::string& scene, const std::string& path);

float GetRewardFactor(ENumGameMode mode); // reward multiplier of a Journey level; 1: normal
int CalculateLevelReward(ENumGameMode mode, bool hasAdMultiplier);
bool TryGrantLevelReward(ENumGameMode mode, bool hasAdMultiplier);
bool TryGrantAdReward(); // not used: FreeCoinsView grants the coins itself

// Only pays for the prop; the caller adds it.
bool TryBuyPropWithCoin(PropConfig::PropType type, const std::string& scene, bool isRevive);

} // namespace game::CoinLogic
