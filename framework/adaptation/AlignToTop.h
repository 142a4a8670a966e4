#pragma once

#include "framework/core/Names.h"

namespace game
{

// Keeps the upper edge of its node at one distance from the top of the screen.
class AlignToTop : public Component
{
private:
    void OnStart() override { Align(); }
    void OnFrame(float) override { Align(); }
    void Align();

    const float _distanceFromTop = Setting("distanceFromTop", 100.f); // on a screen 1080 wide
};

} // namespace game
