#include "sdk/uikit/rating/UIRatingStars.h"

namespace sdk
{

UIRatingStars::UIRatingStars()
{
    for (int i = 0; i < int(_stars.size()); ++i)
        AddButtonListener(_stars[i], this, [this, i] { OnValueChanged(i + 1); });
}

void UIRatingStars::SetValue(int value)
{
    StopTasks();
    float delay = 0;
    for (int i = 0; i < int(_stars.size()); ++i)
    {
        Ref<Node> star = _stars[i], on = star->Child("on");
        if (i >= value)
            on->Hide();
        else if (!on->Shown())
            After(delay += 0.05f, [=] {
                on->Show();
                star->Play("hop");
            });
    }
}

} // namespace sdk
