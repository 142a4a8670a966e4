#pragma once

#include "framework/ui/UIAnimationBase.h"

namespace game
{

// How popups come and go: the card rises out of the water while it gets dark around it. One that is going has
// given its answer: nothing on it can be pressed any more.
class PopupAnimation : public UIAnimationBase
{
private:
    Task PlayEnterAnimation() override;
    Task PlayExitAnimation() override;

    const Ref<Node> _mask = Child("img_mask");
    const Ref<Node> _card = Child("card");
    const Ref<Node> _cover = Child("cover");
    const Vec2 _place = _card->position;
    const Vec2 _rise{0, Setting("rise", 80.f)};
    const bool _darkens = Setting("darkens", true); // false: it is dark already
};

} // namespace game
