#pragma once

#include "game/board/GuideHandController.h"
#include "game/screens/common/Tip.h"
#include "game/screens/play/PropSlot.h"

namespace game
{

// The dark masks of the board modes (hint, hammer, multi-select, prop guide) and the buttons to leave them.
class BoardMasks : public Component
{
public:
    BoardMasks();

private:
    void ShowSelectMask(bool isShown, bool isResult);
    void ReviewBoard(bool isShown);
    void ShowLabels(bool isShown); // above the board, where the tips of the modes appear
    void ShowMultiSelectTip(bool isShown);
    void ShowHammerMode(bool isShown);
    void SetHammerCancelInteractable(bool isUsable);
    void ShowHintStage(bool isShown);
    void ShowHintCount(int index, int count);
    void ShowPropClickGuide(PropConfig::PropType type);
    void ClosePropClickGuide();
    void PlayHammerGuide();

    Task Fade(Ref<Node> mask, bool isShown, float seconds);

    const Ref<Node> _selectMask = Child("img_black");
    const Ref<Tip> _multiSelectTip = Child<Tip>("obj_multi_select_tips");
    const Ref<Node> _noMatch = Child("obj_no_match");
    const Ref<Node> _hammerMask = Child("obj_hammer_mask");
    const Ref<PropSlot> _hammer = Child<PropSlot>("obj_hammer");
    const Ref<Node> _hintMask = Child("obj_hint_mask");
    const Ref<Tip> _hintCount = Child<Tip>("txt_hint_num");
    const Ref<Node> _guideMask = Child("obj_prop_click_guide_mask");
    const Ref<GuideHandController> _hand = Child<GuideHandController>("obj_hand");
    Ref<PropSlot> _guided;        // the slot that the prop guide highlights
    bool _isHammerGuided = false; // the hand will also show a tile to strike
    bool _isMasked = false;
};

} // namespace game
