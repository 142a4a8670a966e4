/*
 * Puts a cover over the screen that either runs an action once it is opaque, or fades in and waits
 * to be closed; OnEnter chooses by whether `args.action` is set.
 */
#include "game/screens/common/LoadingView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GuideLogic.h"

namespace game
{

void LoadingView::OnEnter()
{
    constexpr float MaxSeconds = 10;
    if (GuideLogic::Instance().IsGuideActive())
        return App::UI->Close<LoadingView>();
    // The handler is empty because the button is only there to take taps, without effect or sound.
    Utility::UIButton::AddButtonListener(
        Child("img_bg"), this, [] {},
        {.effectType = Utility::BtnEffectType::None, .soundType = Utility::BtnSoundType::None});
    // Ends the wait even if nothing else closes the view.
    After(MaxSeconds, [] { App::UI->Close<LoadingView>(); });
    Child("img_bg")->alpha = 0;
    args.action ? RunAction() : FadeIn();
}

// Appears after a delay, so that short waits show nothing.
Task LoadingView::FadeIn()
{
    co_await Seconds(0.3f);
    co_await Child("img_bg")->FadeTo(1, 0.3f);
}

Task LoadingView::RunAction()
{
    constexpr float FadeSeconds = 0.5f;
    Ref<Node> cover = Child("img_bg");
    co_await cover->FadeTo(1, FadeSeconds, Linear);
    // Guarded, so that an exception in the action can't skip the fade-out and leave the cover on
    // the screen.
    LogKit::Guard(args.action);
    co_await cover->FadeTo(0, FadeSeconds, Linear);
    App::UI->Close<LoadingView>();
}

} // namespace game
