#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Chooses whether the canvas matches the width or the height of the design resolution: the height on screens
// that are much wider than the design. An app that can be used in landscape adds it to "UIRoot". One that
// is made for landscape also sets Device::design.
class ReferenceResolution : public Component
{
public:
    ReferenceResolution();

private:
    void Fit();

    const float _designWidth = Setting("designWidth", 1080.f);
    const float _designHeight = Setting("designHeight", 1920.f);
};

} // namespace game
