#pragma once

#include "framework/core/UsingEngine.h"
#include "game/player/PropConfig.h"

namespace game
{

// Button for one kind of prop on the game screen. Its badge shows the count, or how to get one.
class PropSlot : public Component
{
public:
    PropSlot();

    // Free: the first use after unlocking. Banned: there is no move to undo.
    enum class State { Locked, Banned, Free, Owned, FreeAd, Buy };
    State GetState() const;

    // Draws the slot above the masks.
    void Lift(bool isLifted) { node.order = isLifted; }
    void SetSelected(bool isSelected);

    const PropConfig::PropType type = Setting("type", PropConfig::PropType::Hint);

private:
    void Refresh();

    const Ref<Node> _select = Child("select");
    const Ref<Node> _slot = Child("img_slot");
    const Ref<Node> _icon = Child("img_icon");
    const Ref<Node> _badges = Child("obj_badge"); // its children are named after the State they are for
};

} // namespace game
