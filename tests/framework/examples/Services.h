#pragma once

#include "framework/events/EventKit.h"

// As much of the game's services as the examples need.
namespace game::examples
{

// Granted, but not yet in the coin bar.
inline constexpr Event<int> OnCoinsInFlight{"OnCoinsInFlight"};

namespace Wallet
{
inline int coins = 0;
}

namespace PhoneAds
{
inline std::function<void(bool watched)> callback;

// The callback comes when the player is back, which may be minutes later.
inline void ShowRewardedAd(std::string, std::function<void(bool watched)> then)
{
    callback = std::move(then);
}
} // namespace PhoneAds

} // namespace game::examples
