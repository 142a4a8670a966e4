#pragma once

#include "game/flow/GameTypes.h"
#include "game/flow/player/PropConfig.h"
#include <string>

// The only way in which coins come and go. Analytics hear of each.
namespace game::CoinLogic
{

bool TryGrantInitialCoin(); // to a new player, once
bool TryAddCoin(int amount, const std::string& scene, const std::string& path, const std::string& subPath);
bool TrySpendCoin(int amount, const std::string& scene, const std::string& path);

float GetRewardFactor(ENumGameMode mode); // of a level of the Journey, over a normal one
int CalculateLevelReward(ENumGameMode mode, bool hasAdMultiplier);
bool TryGrantLevelReward(ENumGameMode mode, bool hasAdMultiplier);
bool TryGrantAdReward();

// Only pays for the prop; the caller adds it.
bool TryBuyPropWithCoin(PropConfig::PropType type, const std::string& scene, bool isRevive);

} // namespace game::CoinLogic
