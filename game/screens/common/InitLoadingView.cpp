/*
 * Fills the bar by a fixed animation, not by measured progress, then tells the logic to move on.
 */
#include "game/screens/common/InitLoadingView.h"

namespace game
{

Task InitLoadingView::FillBar()
{
    co_await Child("img_progress")->AnimateMember(&Node::fill, {1, 1}, 1, Linear);
    node.Get<InitLoadingLogic>()->CompleteProgress();
}

} // namespace game
