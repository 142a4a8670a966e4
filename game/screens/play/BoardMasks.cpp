/*
 * Shows and hides the masks, tips and guiding hand over the board in response to game events. The
 * constructor subscribes the handlers and wires three cancel buttons, whose clicks only call the
 * GameManager; the visible change is made by the event handlers. Masks appear and vanish through
 * Fade, except for the "no match" message, which appears with an animation of its own. The prop
 * guide and the hammer mode share the hand, and the guide leaves _isHammerGuided set for the next
 * ShowHammerMode.
 */
#include "game/screens/play/BoardMasks.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "game/board/TileManager.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"

namespace game
{

using namespace EventDefines;
using LocalizationUtil::Translate;

BoardMasks::BoardMasks()
{
    App::Event->AddEvent(OnSelectMaskChange, this, &BoardMasks::ShowSelectMask);
    App::Event->AddEvent(OnMultiSelectTipShow, this, &BoardMasks::ShowMultiSelectTip);
    App::Event->AddEvent(OnHammerModeChange, this, &BoardMasks::ShowHammerMode);
    App::Event->AddEvent(OnHammerCancelInteractableChange, this, &BoardMasks::SetHammerCancelInteractable);
    App::Event->AddEvent(OnHintStageChange, this, &BoardMasks::ShowHintStage);
    App::Event->AddEvent(OnHintStageCountChange, this, &BoardMasks::ShowHintCount);
    App::Event->AddEvent(OnPropClickGuideShow, this, &BoardMasks::ShowPropClickGuide);
    App::Event->AddEvent(OnPropClickGuideClose, this, &BoardMasks::ClosePropClickGuide);
    App::Event->AddEvent(OnAfterActionReview, this, &BoardMasks::ReviewBoard);

    using namespace Utility;
    UIButton::AddButtonListener(Child("btn_mask"), this,
                                [] { GameManager::Instance->CancelMultiSelectMode(); },
                                {.effectType = BtnEffectType::None, .soundType = BtnSoundType::None});
    UIButton::AddButtonListener(Child("btn_hammer_mask"), this,
                                [] { GameManager::Instance->CancelHammerMode(); },
                                {.effectType = BtnEffectType::None});
    UIButton::AddButtonListener(Child("btn_hint_stop"), this, [] { GameManager::Instance->CancelHint(); },
                                {BtnEffectType::None, BtnSoundType::None, BtnVibrationType::None});

    _multiSelectTip->ShowText(Translate("k_multi_select_tip"));
    Child("text_no_match")->text = Translate("k_no_match");
}

// A new fade of the same mask continues from its current alpha.
Task BoardMasks::Fade(Ref<Node> mask, bool isShown, float seconds)
{
    // A hidden mask starts from alpha 0, so that it doesn't flash at its old opacity, and a
    // request to hide it again ends here.
    if (!mask->Shown())
    {
        if (!isShown)
            co_return;
        mask->alpha = 0;
        mask->Show();
    }
    co_await mask->FadeTo(isShown ? 1 : 0, seconds, Linear);
    // After a fade-out the node is hidden as well, which makes the next fade-in start from 0.
    mask->Show(isShown);
}

// isResult false: the mask for a choice between matching tiles; true: the message that none is left.
void BoardMasks::ShowSelectMask(bool isShown, bool isResult)
{
    // One flag serves both variants: while one is up, a request to show the other is ignored. The
    // call that hides must pass the same isResult as the one that showed, because isResult picks
    // the node to fade.
    if (std::exchange(_isMasked, isShown) == isShown)
        return;
    if (!isResult)
        Fade(_selectMask, isShown, 0.1f);
    else if (isShown)
    {
        _noMatch->Show();
        _noMatch->Play("appear");
    }
    else
        Fade(_noMatch, false, 0.1f);
}

// Shows only the final board. This mask replaces that of the result screen.
void BoardMasks::ReviewBoard(bool isShown)
{
    Fade(_selectMask, isShown, isShown ? 0.1f : 0.3f);
    // The bool becomes the draw order: 1 lifts the board and its tiles during the review, 0 puts
    // them back.
    for (const char* part : {"img_board_bg", "obj_tiles_container"})
        Child(part)->order = isShown;
}

void BoardMasks::ShowLabels(bool isShown)
{
    for (const char* label : {"txt_stage", "obj_glow", "txt_mode"})
        Child(label)->FadeTo(isShown, 0.1f);
}

void BoardMasks::ShowMultiSelectTip(bool isShown)
{
    ShowLabels(!isShown);
    Fade(_multiSelectTip->node, isShown, isShown ? 0.5f : 0.1f);
}

void BoardMasks::ShowHammerMode(bool isShown)
{
    ShowLabels(!isShown);
    // On leaving, the duration is 0, so the mask doesn't linger over the board.
    Fade(_hammerMask, isShown, isShown ? 0.5f : 0);
    _hammer->Lift(isShown);
    _hammer->SetSelected(isShown);
    if (!isShown)
        return _hand->HideHand();
    const bool isLimited = GameManager::Instance->HasHammerTargets(); // in a revive
    Child<Tip>("txt_hammer")->ShowText(Translate(isLimited ? "k_relive_tip" : "k_hammer_tip"));
    // Reading the flag also clears it, so the hand points at a tile once after the prop guide and
    // not at later uses of the hammer.
    if (std::exchange(_isHammerGuided, false))
        PlayHammerGuide();
}

// Searches backwards from the third-last cell, so that the hand isn't in the lower right corner.
static const Piece* FindHammerGuideTile(const Board& board)
{
    int cellCount = board.Width() * board.Height();
    for (int i = 0; i < cellCount; ++i)
    {
        // Adding 2 * cellCount keeps the dividend from going negative, and the modulo wraps the
        // search around. On a 4 x 5 board, i = 0 gives 37 % 20 = 17, which is column 1 of row 4; i
        // = 17 gives 0, and the last two cells, 19 and 18, come at the end.
        int index = (2 * cellCount - 3 - i) % cellCount;
        const Piece* piece = board.At({index % board.Width(), index / board.Width()});
        if (piece && GameManager::Instance->CanHammer(*piece))
            return piece;
    }
    return nullptr;
}

// At the first use of a hammer, a hand shows which tile to tap.
void BoardMasks::PlayHammerGuide()
{
    // Without a tile that can be struck, the hand stays hidden and the hammer mode goes on without
    // it.
    if (const Piece* piece = FindHammerGuideTile(GameManager::Instance->board))
        _hand->PlayClickHandHintLoop(GameManager::Instance->Tiles().TileOf(piece->id)->node);
}

void BoardMasks::SetHammerCancelInteractable(bool isUsable)
{
    _hammer->node.clickable = isUsable;
    Child("btn_hammer_mask")->clickable = isUsable;
}

void BoardMasks::ShowHintStage(bool isShown)
{
    ShowLabels(!isShown);
    // Resets the numbers before the mask fades in, so that the count of the previous hint doesn't
    // show until the next count event.
    ShowHintCount(0, 0);
    Fade(_hintMask, isShown, isShown ? 0.2f : 0);
}

void BoardMasks::ShowHintCount(int index, int count)
{
    _hintCount->ShowText(Translate("k_hint_num", index, count));
}

void BoardMasks::ShowPropClickGuide(PropConfig::PropType type)
{
    // A set _guided means that a guide is open; further requests are dropped until
    // ClosePropClickGuide clears it.
    if (_guided)
        return;
    for (const Ref<PropSlot>& slot : node.GetAll<PropSlot>())
        if (slot->type == type)
            _guided = slot;
    // If no slot has this type, nothing has been changed yet, so there is nothing to undo.
    if (!_guided)
        return;
    _isHammerGuided = type == PropConfig::PropType::Hammer;
    _guided->Lift(true);
    Child<Tip>("txt_prop_guide")
        ->ShowText(Translate("k_item_" + PlayerData::Instance().GetProp(type)->PropName() + "_desc"));
    // Blocks input before the fade begins, so that taps during the fade-in don't reach what lies
    // below. Closing lifts the block first for the same reason: the fade-out mustn't hold up the
    // player.
    _guideMask->blocksPointer = true;
    Fade(_guideMask, true, 0.2f);
    _hand->PlayClickHandHintLoop(_guided->node);
}

void BoardMasks::ClosePropClickGuide()
{
    // The hammer mode uses the same hand, so this has to run before ShowHammerMode starts its own
    // hint, or that hint would vanish.
    _hand->HideHand();
    _guideMask->blocksPointer = false;
    Fade(_guideMask, false, 0.4f); // overlaps with the fade-in of the prop's own mask
    // Clears _guided and lowers the slot that was lifted. Closing without an open guide finds null
    // here and lowers nothing.
    if (Ref<PropSlot> slot = std::exchange(_guided, nullptr))
        slot->Lift(false);
}

} // namespace game
