#pragma once

#include "framework/events/EventKit.h"

// Minimal versions of the game's services, for the examples.
namespace game::examples
{

// Coins that are in the wallet, but still on their way to the coin bar.
inline constexpr Event<int> OnCoinsInFlight{"OnCoinsInFlight"};

namespace Wallet
{
inline int coins = 0;
}

namespace PhoneAds
{
inline std::function<void(bool watched)> callback;

// Calls back when the ad has closed, which may take minutes.
inline void ShowRewardedAd(std::string, std::function<void(bool watched)> then)
{
    callback = std::move(then);
}
} // namespace PhoneAds

} // namespace game::examples
