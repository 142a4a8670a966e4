#include "game/screens/common/PopupAnimation.h"

namespace game
{

Task PopupAnimation::PlayEnterAnimation()
{
    _cover->Hide();
    _mask->alpha = _darkens ? 0 : 1;
    _card->alpha = 0;
    _card->position = _cardPosition - _rise;
    return All(_mask->FadeTo(1, 0.2f), _card->FadeTo(1, 0.25f),
               _card->MoveTo(_cardPosition, 0.25f, Overshoot(1.1f)));
}

Task PopupAnimation::PlayExitAnimation()
{
    _cover->Show();
    return All(_mask->FadeTo(0, 0.2f, InQuad), _card->FadeTo(0, 0.2f, InQuad),
               _card->MoveTo(_cardPosition - _rise, 0.2f, InQuad));
}

} // namespace game
