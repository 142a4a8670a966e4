#pragma once

#include "framework/core/Names.h"

namespace game
{

// A button that gives way under the finger, whether it can be clicked or not.
class UIButtonClickScaleEffect : public Component
{
public:
    UIButtonClickScaleEffect() : UIButtonClickScaleEffect("") {}

    void SetPressScale(float scale); // between 0.1 and 2
    float GetPressScale() const { return _pressScale; }

protected:
    explicit UIButtonClickScaleEffect(const std::string& child); // that gives way; empty: the button itself

private:
    const Ref<Node> _scaled;
    float _pressScale = Setting("pressScale", 0.96f);
};

// Only its child "inner" does, when there is one.
class UIButtonClickScaleInnerEffect : public UIButtonClickScaleEffect
{
public:
    UIButtonClickScaleInnerEffect() : UIButtonClickScaleEffect("inner") {}
};

} // namespace game
