/*
 * Moves and fades a popup's mask and card, with both directions sharing the card's start position.
 */
#include "game/screens/common/PopupAnimation.h"

namespace game
{

Vec2 PopupAnimation::StartPosition() const
{
    return _cardPosition - Vec2{0, _slides ? node.Area().Size().y : _rise};
}

Task PopupAnimation::PlayEnterAnimation()
{
    _cover->Show();
    // The cover goes after 0.25 s, shortly before the card stops at 0.3 s.
    _opening = After(0.25f, [this] { _cover->Hide(); });
    _mask->alpha = 0;
    _card->alpha = _slides ? 1 : 0;
    _card->position = StartPosition();
    return All(_mask->FadeTo(1, 0.2f), _card->FadeTo(1, 0.2f),
               _card->MoveTo(_cardPosition, 0.3f, Overshoot(1)));
}

Task PopupAnimation::PlayExitAnimation()
{
    // Drops the opening's timer, which could otherwise hide the cover again.
    _opening = {};
    _cover->Show();
    return All(_mask->FadeTo(0, 0.2f, Linear), _card->FadeTo(_slides ? 1 : 0, 0.2f, Linear),
               _card->MoveTo(StartPosition(), 0.2f, Linear));
}

} // namespace game
