#include "sdk/uikit/widgets/ButtonScaleEffect.h"

namespace sdk
{

ButtonScaleEffect::ButtonScaleEffect()
{
    node.pressed.Connect(this, [this] { node.ScaleTo(pressedScale, transitionDuration, engine::Linear); });
    for (Signal<engine::Pointer>* end : {&node.released, &node.left})
        end->Connect(this, [this, original = node.scale] {
            node.ScaleTo(original, transitionDuration, engine::Linear);
        });
}

} // namespace sdk
