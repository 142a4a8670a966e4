/*
 * Shows toasts, dialogs and the rating popup through one replaceable delegate. Callers reach it
 * with Popups(), and the default methods build on DialogView, RatingController and the asset
 * manager. A dialog's future completes once the user has answered or the dialog is gone.
 */
#include "sdk/uikit/dialogs/PopupUtils.h"

#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "engine/tree/Service.h"
#include "sdk/core/log/Log.h"
#include "sdk/uikit/dialogs/KivoUIRoot.h"
#include "sdk/uikit/widgets/Contents.h"
#include <algorithm>

namespace sdk
{

namespace
{
struct DelegateHolder
{
    // Starts with the kit's own delegate, so Popups() works without a prior SetPopupDelegate.
    std::unique_ptr<PopupDelegate> delegate = std::make_unique<PopupDelegate>();
};
} // namespace

void PopupUtils::SetPopupDelegate(std::unique_ptr<PopupDelegate> delegate)
{
    // This destroys the previous delegate, so a reference from Popups() must not be kept across
    // the call.
    engine::The<DelegateHolder>().delegate =
        delegate ? std::move(delegate) : std::make_unique<PopupDelegate>();
}

PopupDelegate& PopupUtils::Popups()
{
    return *engine::The<DelegateHolder>().delegate;
}

static Task FadeAway(Node& toast, float seconds)
{
    co_await engine::Seconds(seconds);
    co_await toast.FadeTo(0, 0.3f);
    toast.Destroy();
}

void PopupDelegate::ShowToast(const std::string& message, float seconds)
{
    if (_toast)
        _toast->Destroy();
    _toast = KivoAssetManager::CreateGameObject("dialog/toast", engine::Scene::Root());
    constexpr float Lowest = 260; // above the bottom of the screen, and so above a banner
    // Heights count from the middle of the canvas: with a height of 2340, the limit is 260 - 1170
    // = -910, and a toast that the template places lower is raised to it.
    _toast->position.y = std::max(_toast->position.y, Lowest - engine::ThisDevice().CanvasSize().y / 2);
    ShowText(_toast->Child("txt_tip"), message);
    FadeAway(*_toast, seconds);
}

static Future<DialogResult> AwaitAnswer(Ref<DialogView> dialog)
{
    if (!dialog)
    {
        Log::E("Cannot show dialog: view is null");
        co_return DialogResult::Ignore;
    }
    const DialogResult answer = co_await dialog->Answer;
    // The dialog may have been destroyed from elsewhere, which also completes Answer, with Ignore.
    if (dialog)
        dialog->node.Destroy();
    co_return answer;
}

Future<DialogResult> PopupDelegate::ShowDialog(const DialogProps& props)
{
    // The dialog is filled before any waiting starts, and the coroutine gets only the dialog, so
    // `props` needs to live no longer than this call.
    return AwaitAnswer(DialogView::Show(props));
}

Future<RatingResult> PopupDelegate::ShowRating(const RatingSpec& spec)
{
    return RatingController::ShowAsync(KivoUIRoot::PopUpNode(), spec);
}

} // namespace sdk
