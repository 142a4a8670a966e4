#pragma once

#include "sdk/uikit/retained/DragManipulator.h"

namespace sdk
{

// Floats over the game and tells how its advertisements are. It can be dragged anywhere. A finger makes it
// opaque until five seconds after it has gone.
class AdStatusMonitorView : public Component
{
public:
    AdStatusMonitorView();

    Signal<> OnClick;

private:
    Task _fading;
};

} // namespace sdk
