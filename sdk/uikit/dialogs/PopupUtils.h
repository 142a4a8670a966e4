#pragma once

#include "sdk/uikit/dialogs/DialogView.h"
#include "sdk/uikit/rating/RatingController.h"

namespace sdk
{

// How popups look that the SDK shows by itself. Without another one they are the kit's.
class PopupDelegate
{
public:
    virtual ~PopupDelegate() = default;
    virtual void ShowToast(const std::string& message, float seconds); // a line that goes by itself
    virtual Later<DialogResult> ShowDialog(const DialogProps& props);  // and takes it away after the answer
    virtual Later<RatingResult> ShowRating(const RatingSpec& look);
};

// For parts of the SDK that have no screen of their own.
namespace PopupUtils
{

void SetPopupDelegate(std::unique_ptr<PopupDelegate> delegate);
PopupDelegate& Popups();

} // namespace PopupUtils

} // namespace sdk
