#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Makes its node as wide as the column in the middle of the screen that holds the contents. The rest of a wide
// screen only shows the background.
class ContentColumn : public Component
{
public:
    ContentColumn();

private:
    void OnShow() override { Fit(); } // the screen may have changed while this was hidden
    void OnResize() override { Fit(); }
    void Fit();
};

} // namespace game
