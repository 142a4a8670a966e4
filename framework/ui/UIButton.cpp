/*
 * Swaps the press animation of a button: removes the effects it has and adds the one chosen in
 * `feel`, or none.
 */
#include "framework/ui/UIButton.h"

#include "framework/ui/UIButtonClickScaleEffect.h"

namespace game::Utility
{

void UIButton::ChangeClickHandler(Ref<Node> button, const BtnFeel& feel)
{
    // Effects on other nodes, such as nested buttons, are kept.
    for (const Ref<UIButtonClickScaleEffect>& effect : button->GetAll<UIButtonClickScaleEffect>())
        if (&effect->node == &*button)
            effect->Destroy();
    if (feel.effectType == BtnEffectType::Scale)
        button->Add<UIButtonClickScaleEffect>()->SetPressScale(feel.pressScale);
    if (feel.effectType == BtnEffectType::ScaleInner)
        button->Add<UIButtonClickScaleInnerEffect>()->SetPressScale(feel.pressScale);
}

} // namespace game::Utility
