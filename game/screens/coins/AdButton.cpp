/*
 * Keeps an ad button in step with the availability of ads by checking it each frame, and starts
 * the ad on a tap.
 */
#include "game/screens/coins/AdButton.h"

#include "framework/ui/UIButton.h"
#include "game/flow/DEZIroReduvav.h"

namespace game
{

AdButton::AdButton()
{
    Utility::UIButton::AddButtonListener(&node, this, [this] {
        // The state dates from the last frame, so it is updated once more before an ad starts.
        Refresh();
        if (node.clickable)
            _watching = watch();
    });
    Refresh();
}

void AdButton::Refresh()
{
    bool isReady = isAllowed && DEZIroReduvav::Instance().CanShowRewardAd();
    node.clickable = isReady && !_watching.Running();
    node.alpha = node.clickable ? 1 : 0.55f;
    _note->Show(!isReady);
}

} // namespace game
