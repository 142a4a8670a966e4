#pragma once

#include "framework/ui/UIAnimationBase.h"

namespace game
{

// Open and close animation of popups: the mask darkens the screen while the card rises and fades in, or slides
// in from below the screen. The node "cover" blocks input while the popup closes, and until it can be seen, so
// that a double tap on the button that opens it doesn't close it.
class PopupAnimation : public UIAnimationBase
{
private:
    Task PlayEnterAnimation() override;
    Task PlayExitAnimation() override;
    Vec2 StartPosition() const; // of the card

    const Ref<Node> _mask = Child("img_mask");
    const Ref<Node> _card = Child("card");
    const Ref<Node> _cover = Child("cover");
    const Vec2 _cardPosition = _card->position;
    const float _rise = Setting("rise", 80.f);
    const bool _slides = Setting("slides", false); // from below the screen, without fading
    Task _opening;
};

} // namespace game
