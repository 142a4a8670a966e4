/*
 * Picks the slots for the game style, with shuffle for Classic and undo for the others, and on
 * request shows a bubble over a locked prop for about two seconds.
 */
#include "game/screens/play/PropBar.h"

#include "framework/App.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/player/reports/StatisticsManager.h"
#include <algorithm>

namespace game
{

void PropBar::OnStart()
{
    const auto& game = GameLogic::Instance().InGameData;
    bool isClassic = game && game->GameStyle == ENumGameStyle::Classic;
    Child("obj_shuffle")->Show(isClassic);
    Child("obj_undo")->Show(!isClassic);
    App::Event->AddEvent(EventDefines::OnUnlockTipsShow, this,
                         [this](PropConfig::PropType type) { _tipAnimation = ShowUnlockTips(type); });
}

Task PropBar::ShowUnlockTips(PropConfig::PropType type)
{
    std::vector<Ref<PropSlot>> slots = node.GetAll<PropSlot>();
    Ref<PropSlot> slot =
        *std::ranges::find(slots, type, [](const Ref<PropSlot>& each) { return each->type; });
    // Props unlock by the cleared stages of all games, so the tip converts that to a stage of this game.
    const int left =
        PlayerData::Instance().GetProp(type)->GetUnlockJourneyLevel() - 1 - StatisticsManager::BPlay();
    // With an unlock level of 10 and 4 cleared stages, left is 10 - 1 - 4 = 5, so a game at stage
    // 3 names stage 8.
    _tipText->ShowText(
        LocalizationUtil::Translate("k_unlock_tip_1", GameLogic::Instance().InGameData->Stage + left));

    const Vec2 slotPosition = slot->node.position;
    // Must follow ShowText, since the limit depends on the text width. For a width of 300 it is
    // 354: a slot at 400 puts the bubble at 354 and its arrow at 46, still above the slot. The
    // lower bound of 0 keeps the clamp range valid for very wide texts.
    const float maxX = std::max(504 - _tipText->node.size.x / 2, 0.f);
    _tip->position = {std::clamp(slotPosition.x, -maxX, maxX), slotPosition.y + _tipHeight};
    _arrow->position.x = slotPosition.x - _tip->position.x;
    _tip->alpha = 0;
    _tip->Show();
    co_await _tip->FadeTo(1, 0.1f);
    co_await Seconds(2);
    co_await _tip->FadeTo(0, 0.1f);
    _tip->Hide();
}

} // namespace game
