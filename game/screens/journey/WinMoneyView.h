#pragma once

#include "framework/ui/UIView.h"
#include "game/player/InGameData.h"

namespace game
{

// Reward popup of a cleared Journey level. A rewarded ad multiplies the coins by economy.ad_multiplier.
class WinMoneyView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/WinMoneyView.prefab"};

    struct Args
    {
        std::shared_ptr<InGameData> game; // the game whose result is shown
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowOffer(); }
    bool IsStale(const std::string& reason) const;
    void ShowReward();
    void ShowOffer(); // to multiply the reward
    static Task WatchAd(Ref<WinMoneyView> popup);
    // Pays the reward once; true: it has paid. `reason` is logged if the game has ended meanwhile.
    bool Claim(bool isDoubled, const std::string& reason);

    bool _isClaimed = false;
};

} // namespace game
