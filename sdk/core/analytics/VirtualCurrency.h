#pragma once

#include <string>

namespace sdk
{

// A change of the player's balance of coins or another virtual currency.
struct VirtualCurrencyChange
{
    std::string CurrencyName;
    double Value = 0, Balance = 0;
    std::string ItemCategory, ItemName, Scene;
    std::string LevelName = {}; // empty: the current level
};

// Analytics events for these changes. This game logs them with StatisticsManager instead.
void LogSpendCredits(const VirtualCurrencyChange& change);
void LogEarnVirtualCurrency(const VirtualCurrencyChange& change);

} // namespace sdk
