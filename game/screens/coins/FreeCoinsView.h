#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Popup that tells how to get coins: with a rewarded ad, or by playing if no ad is available.
class FreeCoinsView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/FreeCoinsView.prefab"};

    struct Args
    {
        std::string subPath; // what the player wanted to buy, for analytics
        int price = 0;       // its price in coins

        void Fields(auto& field) { field("subPath", subPath), field("price", price); }
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowOffer(); }
    void ShowOffer();
    static Task WatchAd(Ref<FreeCoinsView> popup);
};

} // namespace game
