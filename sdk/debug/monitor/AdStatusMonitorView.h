#pragma once

#include "sdk/uikit/widgets/DragManipulator.h"

namespace sdk
{

// The ads monitor: a draggable overlay with the status of all ads. It is translucent, except while it is
// touched and for 5 s after that.
class AdStatusMonitorView : public Component
{
public:
    AdStatusMonitorView();

    Signal<> OnClick;

private:
    Task _fading;
};

} // namespace sdk
