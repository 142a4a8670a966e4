#pragma once

#include "engine/values/Color.h"
#include "engine/values/Rect.h"

namespace sdk
{

// Screen information for widgets. The canvas size is engine::ThisDevice().CanvasSize().
namespace UIUtils
{

// The safe area of the screen, without notch and system bars, reduced by `padding` in pixels. With
// `openBottom` it reaches the bottom edge.
engine::Anchor BuildSafeArea(engine::Edges padding = {}, bool openBottom = false);

// Parses "#RRGGBB" or "RRGGBB". For anything else it logs an error and returns white.
engine::Color HexToColor(const std::string& hexColor);

} // namespace UIUtils

} // namespace sdk
