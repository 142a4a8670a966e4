/*
 * Shows a short notice that needs no tap: it stays for two seconds, fades out and closes itself.
 */
#include "game/screens/common/NoticePopView.h"

#include "framework/App.h"
#include "framework/ui/UIKit.h"

namespace game
{

void NoticePopView::OnEnter()
{
    Child("txt_tip")->text = args.text;
    FadeAway();
}

Task NoticePopView::FadeAway()
{
    co_await Seconds(2);
    co_await node.FadeTo(0, 1);
    App::UI->Close<NoticePopView>();
}

} // namespace game
