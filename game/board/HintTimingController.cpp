/*
 * Counts how long the player has been idle and triggers a hint when the time is up. Each frame
 * first ends a hint if idleness has just stopped, then updates the count, then compares it with a
 * limit: that of the current tutorial step if there is one, else that of the free hint.
 */
#include "game/board/HintTimingController.h"

#include "engine/tree/Scene.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/TileHighlightController.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/player/PrefsDefines.h"

namespace game
{

bool HintTimingController::IsPlayerIdle() const
{
    return GameLogic::Instance().IsGameActive && !Scene::IsPointerDown() &&
           !App::UI->IsShowUIByLayer(UILayer::PopupLayer);
}

void HintTimingController::OnFrame(float seconds)
{
    GameManager& game = *node.Get<GameManager>();
    bool isIdle = IsPlayerIdle();
    // Only a new touch ends the hint, not a thumb that rests on the edge of the screen.
    if (std::exchange(_wasIdle, isIdle) && !isIdle)
        game.CancelHint();

    bool isWaiting = isIdle && !game.IsInMask() && !game.Highlight().IsHinting();
    // One frame with a touch, popup, mask or visible hint sets the count back to 0, so the whole
    // interval starts again.
    _idleSeconds = isWaiting ? _idleSeconds + seconds : 0;
    if (const GuideData* step = GuideLogic::Instance().CurrentGuideStepData())
    {
        if (_idleSeconds >= GuideHintIntervalOf(*step))
            GuideLogic::Instance().ProcessGuideHint();
    }
    else if (_idleSeconds >= _freeHintIntervalSeconds)
        ShowFreeHint();
}

float HintTimingController::GuideHintIntervalOf(const GuideData& step) const
{
    // Compares addresses, not contents: `step` must refer to the element in `guides`, because a
    // copy would never count as the first.
    const bool isFirst = &step == &ConfigManager::Instance().guides.front();
    return !step.ForceHint ? _guideHintIntervalSeconds
           : isFirst       ? _firstForceGuideHintIntervalSeconds
                           : _forceGuideHintIntervalSeconds;
}

void HintTimingController::ShowFreeHint()
{
    _idleSeconds = 0;
    if (!GameLogic::Instance().IsFreeHintStage() ||
        App::LocalStorage->GetData(PrefsDefines::AutoHintTriggered, false))
        return;
    // Stored before the hint is used, so later calls return above.
    App::LocalStorage->SetData(PrefsDefines::AutoHintTriggered, true);
    App::LocalStorage->Save();
    GameLogic::Instance().UseFreeHint();
}

} // namespace game
