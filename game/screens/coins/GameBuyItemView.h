#pragma once

#include "framework/ui/UIView.h"
#include "game/player/GameProp.h"

namespace game
{

// Popup that offers a missing prop for coins or a rewarded ad. After the purchase, `bought` is called when
// the popup has closed; it uses the prop at once.
class GameBuyItemView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/GameBuyItemView.prefab"};

    struct Args
    {
        PropConfig::PropType prop = PropConfig::PropType::Hint;
        std::function<void()> bought;

        void Fields(auto& field) { field("prop", prop); }
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowProp(); }
    void ShowProp();
    void BuyWithCoins();
    static Task BuyWithAd(Ref<GameBuyItemView> popup);
    void CloseIfRewarded();

    GameProp& Prop() const;

    bool _isAdRunning = false; // or loading
    bool _isRewarded = false;  // for an ad
};

} // namespace game
