#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// No move is left, but a strike of the hammer would save the game. The popup offers one way to get it: the
// player's own, or one for coins, or one for an advertisement.
class ReliveView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ReliveView.prefab"};

    struct Args
    {
        std::function<void(bool relive)> callback; // once; the hammer is the player's by then
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowOffer(); }
    void ShowOffer();

    void UseOwn();
    void Buy();
    static Task Earn(Ref<ReliveView> popup);
    void GiveUp();
    void Relive();

    bool _hasResult = false;
};

} // namespace game
