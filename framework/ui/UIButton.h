#pragma once

#include "engine/tasks/Signal.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"

namespace game::Utility
{

enum class BtnEffectType { None, Scale, ScaleInner };
enum class BtnSoundType { None, NormalClick };
enum class BtnVibrationType { None, LightImpact, MediumImpact, HeavyImpact, Success, Warning, Failure };

// How a button reacts to a press: animation, sound and vibration.
struct BtnFeel
{
    BtnEffectType effectType = BtnEffectType::Scale; // ScaleInner: only scales its child "inner"
    BtnSoundType soundType = BtnSoundType::NormalClick;
    BtnVibrationType vibrationType = BtnVibrationType::LightImpact;
    float pressScale = 0.96f;
};

namespace UIButton
{

// Hooks that play the sound and vibration of a button, set by the game. Called before the listeners of
// AddButtonListener (click) and AddEventTriggerListener (trigger).
inline std::function<void(BtnSoundType, BtnVibrationType)> BtnClickPreCallback, BtnTriggerPreCallback;

// Replaces the press animation of a button.
void ChangeClickHandler(Ref<Node> button, const BtnFeel& feel);

// Binds `action` to its owner. An empty std::function is logged and replaced with a no-op, so that the
// button still has its sound and vibration.
template <class Owner, class Action>
std::function<void(Pointer)> Checked(Ref<Node> button, Owner owner, Action action)
{
    if constexpr (requires { action.target_type(); }) // a std::function, which can be empty
        if (!action)
        {
            LogKit::W(button->name + " has no action");
            return [](Pointer) {};
        }
    return MakeCallback<Pointer>(&*owner, action);
}

// Sets the click listener of a button and removes all earlier ones. `action` is a lambda or a member
// function of `owner` and is removed when `owner` is destroyed. `feel` also replaces the press animation
// from the template.
template <class Owner, class Action>
void AddButtonListener(Ref<Node> button, Owner owner, Action action, BtnFeel feel = {})
{
    ChangeClickHandler(button, feel);
    button->clicked.RemoveAllListeners();
    button->clicked.Connect(owner, [feel, act = Checked(button, owner, action)](Pointer pointer) {
        if (BtnClickPreCallback)
            BtnClickPreCallback(feel.soundType, feel.vibrationType);
        act(pointer);
    });
}

// Adds a listener for one kind of pointer event:
//     AddEventTriggerListener(tile, &Node::pressed, this, &Tile::Lift);
template <class Owner, class Action>
void AddEventTriggerListener(Ref<Node> button, Signal<Pointer> Node::* kind, Owner owner, Action action,
                             BtnFeel feel = {})
{
    ((*button).*kind).Connect(owner, [feel, act = Checked(button, owner, action)](Pointer pointer) {
        if (BtnTriggerPreCallback)
            BtnTriggerPreCallback(feel.soundType, feel.vibrationType);
        act(pointer);
    });
    ChangeClickHandler(button, feel);
}

} // namespace UIButton

} // namespace game::Utility
