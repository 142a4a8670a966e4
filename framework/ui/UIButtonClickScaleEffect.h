#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Press animation: scales a button while it is pressed, even if it can't be clicked.
class UIButtonClickScaleEffect : public Component
{
public:
    UIButtonClickScaleEffect() : UIButtonClickScaleEffect("") {}

    void SetPressScale(float scale); // between 0.1 and 2
    float GetPressScale() const { return _pressScale; }

protected:
    explicit UIButtonClickScaleEffect(const std::string& child); // the scaled node; empty: the button

private:
    const Ref<Node> _scaled;
    float _pressScale = Setting("pressScale", 0.96f);
};

// Scales only the child "inner" of the button, if there is one.
class UIButtonClickScaleInnerEffect : public UIButtonClickScaleEffect
{
public:
    UIButtonClickScaleInnerEffect() : UIButtonClickScaleEffect("inner") {}
};

} // namespace game
