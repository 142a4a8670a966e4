/*
 * Scales a node to _pressScale when the button is pressed and back to 1, not to an earlier scale,
 * when it is released.
 */
#include "framework/ui/UIButtonClickScaleEffect.h"

#include <algorithm>

namespace game
{

UIButtonClickScaleEffect::UIButtonClickScaleEffect(const std::string& child)
    : _scaled(child.empty() ? Ref(node) : FindChild(child))
{
    // _scaled is null if the named child doesn't exist.
    auto scale = [this](float to) {
        if (_scaled)
            _scaled->scale = to;
    };
    node.pressed.Connect(this, [this, scale] { scale(_pressScale); });
    node.released.Connect(this, [scale] { scale(1); });
}

void UIButtonClickScaleEffect::SetPressScale(float scale)
{
    _pressScale = std::clamp(scale, 0.1f, 2.f);
}

} // namespace game
