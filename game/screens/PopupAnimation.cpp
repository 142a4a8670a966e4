#include "game/screens/PopupAnimation.h"

namespace game
{

constexpr Vec2 Rise{0, 80};

Task PopupAnimation::PlayEnterAnimation()
{
    _mask->alpha = _card->alpha = 0;
    _card->position = _place - Rise;
    return All(_mask->FadeTo(1, 0.2f), _card->FadeTo(1, 0.25f),
               _card->MoveTo(_place, 0.25f, Overshoot(1.1f)));
}

// A popup that is leaving has given its answer: nothing on it can be pressed any more.
Task PopupAnimation::PlayExitAnimation()
{
    Ref<Node> cover = node.Add("cover");
    cover->anchor = {{0, 0}, {1, 1}};
    cover->order = 1;
    cover->blocks = true;
    return All(_mask->FadeTo(0, 0.2f, InQuad), _card->FadeTo(0, 0.2f, InQuad),
               _card->MoveTo(_place - Rise, 0.2f, InQuad));
}

} // namespace game
