#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Keeps the top edge of its node at a fixed distance from the top of the screen.
class AlignToTop : public Component
{
private:
    void OnStart() override { Align(); }
    void OnFrame(float) override { Align(); }
    void Align();

    // In units of a canvas that is 1080 wide; scales with the width of the real one.
    const float _distanceFromTop = Setting("distanceFromTop", 100.f);
};

} // namespace game
