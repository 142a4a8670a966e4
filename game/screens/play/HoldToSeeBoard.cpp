/*
 * Waits for a hold on the result screen and reveals the board until the finger is lifted, in an
 * endless loop that starts after the delay. Without a game it does nothing.
 */
#include "game/screens/play/HoldToSeeBoard.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Future.h"
#include "framework/App.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/reports/StatisticsManager.h"

namespace game
{

using EventDefines::OnAfterActionReview;

Task HoldToSeeBoard::HandleHold()
{
    constexpr float FadeSeconds = 0.3f;
    std::shared_ptr<const InGameData> game = GameLogic::Instance().InGameData;
    if (!game)
        co_return;
    co_await Seconds(_delay);
    Child("txt_tip")->FadeTo(1, FadeSeconds);
    _cover->pressed.Connect(this, [](Pointer) {}); // else a second finger that is lifted would end the hold
    for (;;)
    {
        co_await node.pressed;
        // Any gives the index of what finished first: 0 is a release within 0.1 seconds, which
        // counts as a tap.
        bool isTap = co_await Any(node.released, Seconds(0.1f)) == 0;
        if (isTap)
            continue;
        StatisticsManager::LogHoldCheck(*game);
        App::Event->DispatchEvent(OnAfterActionReview, true);
        // Ends the review when this pass of the loop is left, even if the task is destroyed during
        // the hold.
        Finally end([] { App::Event->DispatchEvent(OnAfterActionReview, false); });
        node.FadeTo(0, FadeSeconds);
        _cover->Show();
        co_await node.released;
        _cover->Hide();
        node.FadeTo(1, FadeSeconds);
    }
}

} // namespace game
