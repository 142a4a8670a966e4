/*
 * Shows the background while an item is pressed, and hides it on release or when the pointer
 * leaves.
 */
#include "sdk/uikit/settings/ItemTouchFeedback.h"

namespace sdk
{

ItemTouchFeedback::ItemTouchFeedback()
{
    node.pressed.Connect(this, [this] { _background->Show(); });
    for (Signal<engine::Pointer>* end : {&node.released, &node.left})
        end->Connect(this, [this] { _background->Hide(); });
}

} // namespace sdk
