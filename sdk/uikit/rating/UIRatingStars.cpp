/*
 * Shows a row of stars and reports taps as values from 1.
 */
#include "sdk/uikit/rating/UIRatingStars.h"

namespace sdk
{

UIRatingStars::UIRatingStars()
{
    for (int i = 0; i < int(_stars.size()); ++i)
        AddButtonListener(_stars[i], this, [this, i] {
            SetValue(i + 1);
            OnValueChanged(i + 1);
        });
}

void UIRatingStars::SetValue(int value)
{
    _value = value;
    for (int i = 0; i < int(_stars.size()); ++i)
    {
        Ref<Node> star = _stars[i], on = star->Child("on");
        // Checked before Show, so only newly lit stars hop: going from 2 to 4 moves the third and
        // fourth.
        if (i < value && !on->Shown())
            star->Play("hop");
        on->Show(i < value);
    }
}

} // namespace sdk
