#pragma once

#include "game/screens/common/Tip.h"
#include "game/screens/play/PropSlot.h"

namespace game
{

// The slots of the props that the game style offers, and the bubble that tells when a locked prop unlocks.
class PropBar : public Component
{
private:
    void OnStart() override;
    Task ShowUnlockTips(PropConfig::PropType type);

    const Ref<Node> _tip = Child("obj_item_unlock_tip");
    const Ref<Tip> _tipText = Child<Tip>("txt_item_unlock_level");
    const Ref<Node> _arrow = Child("img_bg_tips_arrows_bottom");
    const float _tipHeight = _tip->position.y; // above the slots
    Task _tipAnimation;
};

} // namespace game
