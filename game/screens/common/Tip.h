#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// A short text on a background that adapts to its width. A text that is too wide gets a smaller font.
class Tip : public Component
{
public:
    void ShowText(const std::string& text);

private:
    const float _maxWidth = node.size.x, _fontSize = node.font.size;
};

} // namespace game
