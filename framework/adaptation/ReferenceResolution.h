#pragma once

#include "framework/core/Names.h"

namespace game
{

// Decides whether the canvas is as wide as the design, or as high: as high on screens that are much wider.
class ReferenceResolution : public Component
{
public:
    ReferenceResolution();

private:
    const float _designWidth = Setting("designWidth", 1080.f);
    const float _designHeight = Setting("designHeight", 1920.f);
};

} // namespace game
