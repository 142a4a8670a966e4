#pragma once

#include "engine/core/Later.h"
#include "framework/core/Singleton.h"

namespace game
{

// Decides when the game shows advertisements. The game goes on in any case, even when one fails.
class DEZIroReduvav : public Singleton<DEZIroReduvav>
{
public:
    DEZIroReduvav();

    // How this phone shows one; gives whether it was watched to its end. None: it has no advertisements.
    std::function<Later<bool>(std::string scene)> show;

    // For a reward. True: the player has earned it.
    bool CanShowRewardAd() const;
    Later<bool> ShowRewardedAd(std::string scene);

    // Between two games or stages, when enough stages were cleared and the last one is long ago.
    Task ShowInterstitialAd(std::string scene);

private:
    bool IsTimeForInterstitial() const;
};

} // namespace game
