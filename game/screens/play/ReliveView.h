#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Revive popup, opened when no move is left. The player can continue by using a hammer: an owned one, one
// for coins, or one for a rewarded ad.
class ReliveView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ReliveView.prefab"};

    struct Args
    {
        std::function<void(bool relive)> callback; // called once; after true, the player has a hammer
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowOffer(); }
    void ShowOffer();

    void UseOwnedHammer();
    void BuyHammer();
    static Task WatchAd(Ref<ReliveView> popup);
    void GiveUp();
    void Relive();

    bool _hasResult = false;
};

} // namespace game
