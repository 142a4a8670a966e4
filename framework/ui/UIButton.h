#pragma once

#include "engine/core/Signal.h"
#include "framework/core/Names.h"

namespace game::Utility
{

enum class BtnEffectType { None, Scale, ScaleInner };
enum class BtnSoundType { None, NormalClick };
enum class BtnVibrationType { None, LightImpact, MediumImpact, HeavyImpact, Success, Warning, Failure };

// How a button answers the finger.
struct BtnFeel
{
    BtnEffectType effectType = BtnEffectType::Scale; // ScaleInner: only its child "inner"
    BtnSoundType soundType = BtnSoundType::NormalClick;
    BtnVibrationType vibrationType = BtnVibrationType::LightImpact;
    float pressScale = 0.96f;
};

namespace UIButton
{

// Hear of every click, before the button does what it does: for its sound and its tap on the finger.
inline std::function<void(BtnSoundType, BtnVibrationType)> BtnClickPreCallback, BtnTriggerPreCallback;

void ChangeClickHandler(Ref<Node> button, const BtnFeel& feel);

// Gives a button its one action, a lambda or a member function of `owner`, which ends with it. What the
// button did before is replaced, and so is how it gave way, even where its template says that.
template <class Owner, class Action>
void AddButtonListener(Ref<Node> button, Owner owner, Action action, BtnFeel feel = {})
{
    ChangeClickHandler(button, feel);
    button->clicked.ForgetAll();
    button->clicked.Calls(owner, [feel, act = detail::Bound<Pointer>(&*owner, action)](Pointer pointer) {
        if (BtnClickPreCallback)
            BtnClickPreCallback(feel.soundType, feel.vibrationType);
        act(pointer);
    });
}

// Adds an action for one kind of touch: `AddEventTriggerListener(tile, &Node::pressed, this, &Tile::Lift)`.
template <class Owner, class Action>
void AddEventTriggerListener(Ref<Node> button, Signal<Pointer> Node::* kind, Owner owner, Action action,
                             BtnFeel feel = {})
{
    ((*button).*kind).Calls(owner, [feel, act = detail::Bound<Pointer>(&*owner, action)](Pointer pointer) {
        if (BtnTriggerPreCallback)
            BtnTriggerPreCallback(feel.soundType, feel.vibrationType);
        act(pointer);
    });
    ChangeClickHandler(button, feel);
}

} // namespace UIButton

} // namespace game::Utility
