#pragma once

#include "framework/ui/UIAnimationBase.h"

namespace game
{

// Open and close animation of popups: the card rises and fades in while the mask darkens the screen. While a
// popup closes, its node "cover" blocks input.
class PopupAnimation : public UIAnimationBase
{
private:
    Task PlayEnterAnimation() override;
    Task PlayExitAnimation() override;

    const Ref<Node> _mask = Child("img_mask");
    const Ref<Node> _card = Child("card");
    const Ref<Node> _cover = Child("cover");
    const Vec2 _cardPosition = _card->position;
    const Vec2 _rise{0, Setting("rise", 80.f)};
    const bool _darkens = Setting("darkens", true); // false: the mask is dark from the start
};

} // namespace game
