#include "framework/ui/UIButtonClickScaleEffect.h"

#include <algorithm>

namespace game
{

UIButtonClickScaleEffect::UIButtonClickScaleEffect(const std::string& child)
    : _scaled(child.empty() ? Ref(node) : FindChild(child))
{
    auto scale = [this](float to, float seconds) {
        if (_scaled)
            _scaled->ScaleTo(to, seconds);
    };
    node.pressed.Connect(this, [this, scale] { scale(_pressScale, 0.08f); });
    node.released.Connect(this, [scale] { scale(1, 0.12f); });
}

void UIButtonClickScaleEffect::SetPressScale(float scale)
{
    _pressScale = std::clamp(scale, 0.1f, 2.f);
}

} // namespace game
