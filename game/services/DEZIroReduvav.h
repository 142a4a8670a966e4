#pragma once

#include "framework/core/Singleton.h"
#include "sdk/core/ads/AdsController.h"

namespace game
{

// Decides when the game shows advertisements. The game goes on even when one fails. `ZORAdsController`, too.
class DEZIroReduvav : public Singleton<DEZIroReduvav>
{
public:
    DEZIroReduvav();

    // For a reward. `pay` runs once, in the moment in which the player has earned it: whoever leaves the game
    // before the film is closed has been paid. True, when it is gone: that was so.
    bool CanShowRewardAd() const;
    Later<bool> ShowRewardedAd(std::string scene, std::function<void()> pay);

    // Between two games, when enough stages were cleared and the last one is long ago. Ends when it is gone.
    Task ShowInterstitialAd(std::string scene);

    // Whether there is a board on the screen, to which a banner belongs. It comes when enough stages were
    // cleared; screens make room for it.
    void ShowBannerAd(bool show);

    // For developers: without it no advertisement comes.
    bool IsOpenAdsFunction() const;
    void SetOpenAdsFunction(bool isOpen);

private:
    Task ShowInterstitial(std::string scene);
    bool IsTimeForInterstitial() const;
    void MakeRoomForBanner();

    sdk::AdsController _ads{"GameViewScene"};
};

} // namespace game
