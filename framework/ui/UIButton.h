#pragma once

#include "engine/core/Signal.h"
#include "framework/core/LogKit.h"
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

// Called at every click, before the button's own action: for its sound and vibration.
inline std::function<void(BtnSoundType, BtnVibrationType)> BtnClickPreCallback, BtnTriggerPreCallback;

void ChangeClickHandler(Ref<Node> button, const BtnFeel& feel);

// Warns when the action is empty, which may be a mistake. The button still answers the finger.
template <class Owner, class Action>
std::function<void(Pointer)> Checked(Ref<Node> button, Owner owner, Action action)
{
    if constexpr (requires { action.target_type(); }) // a std::function, which can be empty
        if (!action)
        {
            LogKit::W(button->name + " has no action");
            return [](Pointer) {};
        }
    return detail::Bound<Pointer>(&*owner, action);
}

// Gives a button its one action, a lambda or a member function of `owner`, which ends with it. It replaces
// the earlier action, and `feel` the way the button gives way, even where its template says that.
template <class Owner, class Action>
void AddButtonListener(Ref<Node> button, Owner owner, Action action, BtnFeel feel = {})
{
    ChangeClickHandler(button, feel);
    button->clicked.ForgetAll();
    button->clicked.Calls(owner, [feel, act = Checked(button, owner, action)](Pointer pointer) {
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
    ((*button).*kind).Calls(owner, [feel, act = Checked(button, owner, action)](Pointer pointer) {
        if (BtnTriggerPreCallback)
            BtnTriggerPreCallback(feel.soundType, feel.vibrationType);
        act(pointer);
    });
    ChangeClickHandler(button, feel);
}

} // namespace UIButton

} // namespace game::Utility
