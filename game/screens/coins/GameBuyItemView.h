#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/player/GameProp.h"

namespace game
{

// Offers a prop that the player lacks, for coins or for an advertisement. It comes in time for the press that
// has asked for it: `bought` is called once the popup is gone.
class GameBuyItemView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/GameBuyItemView.prefab"};

    struct Args
    {
        PropConfig::PropType prop = PropConfig::PropType::Hint;
        std::function<void()> bought;
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowProp(); }
    void ShowProp();
    void BuyWithCoins();
    static Task BuyWithAd(Ref<GameBuyItemView> popup);

    GameProp& Prop() const;
};

} // namespace game
