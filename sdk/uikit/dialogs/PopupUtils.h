#pragma once

#include "sdk/uikit/dialogs/DialogView.h"
#include "sdk/uikit/rating/RatingController.h"

namespace sdk
{

// The popups of the SDK, which apps can use, too. Override this class to replace those of the UI kit.
class PopupDelegate
{
public:
    virtual ~PopupDelegate() = default;
    virtual void ShowToast(const std::string& message, float seconds); // replaces the previous toast
    virtual Future<DialogResult> ShowDialog(const DialogProps& props); // closes the dialog after the answer
    virtual Future<RatingResult> ShowRating(const RatingSpec& spec);

private:
    Ref<Node> _toast;
};

namespace PopupUtils
{

void SetPopupDelegate(std::unique_ptr<PopupDelegate> delegate); // nullptr: the popups of the UI kit
PopupDelegate& Popups();

} // namespace PopupUtils

} // namespace sdk
