#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Measures how much of the screen the notch and system bars cover, and adapts every AdaptComp below to it.
// UIView adds one to each screen, on its child "root" if there is one, unless the template has its own there.
class SafeAreaSizer : public Component
{
public:
    SafeAreaSizer();

    // All in canvas units.
    float TopVal() const { return _topVal; }
    float BottomVal() const { return _bottomVal; }
    float Padding() const { return _padding; } // on both sides; 0 unless UIKit::IsTablet returns true

private:
    void OnShow() override { OnResize(); } // the width may have changed and changed back while it was hidden
    void OnResize() override;
    void Fit();

    float _topVal = 0, _bottomVal = 0, _padding = 0;
};

} // namespace game
