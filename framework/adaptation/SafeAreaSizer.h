#pragma once

#include "framework/core/Names.h"

namespace game
{

// Measures how much of the screen its notch and bars cover, and tells every AdaptComp below. Each screen gets
// one, on its child "root" if it has one.
class SafeAreaSizer : public Component
{
public:
    SafeAreaSizer();

    // All in canvas units.
    float TopVal() const { return _topVal; }
    float BottomVal() const { return _bottomVal; }
    float Padding() const { return _padding; } // of each side, on tablets
    static float CalTabletPadding(float width) { return width * 0.15399998f * 0.5f; }

private:
    void Fit();

    float _topVal = 0, _bottomVal = 0, _padding = 0;
};

} // namespace game
