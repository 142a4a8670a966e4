#pragma once

#include "framework/core/Names.h"

namespace game
{

// A short text on a plate that adapts to its width. A text that is too wide gets a smaller font.
class Tip : public Component
{
public:
    void Say(const std::string& words);

private:
    const float _widest = node.size.x, _fontSize = node.font.size;
};

} // namespace game
