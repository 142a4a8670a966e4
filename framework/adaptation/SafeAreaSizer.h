#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Measures how much of the screen the notch and system bars cover, and how wide the contents are, and adapts
// every AdaptComp below to it. UIView adds one to each screen, on its child "root" if there is one.
class SafeAreaSizer : public Component
{
public:
    SafeAreaSizer();

    // All in canvas units.
    float TopVal() const { return _topVal; }
    float BottomVal() const { return _bottomVal; }
    float Padding() const { return _padding; } // on both sides of the column that holds the contents

private:
    void OnResize() override;
    void Fit();

    float _topVal = 0, _bottomVal = 0, _padding = 0;
};

} // namespace game
