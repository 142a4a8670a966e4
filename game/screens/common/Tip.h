#pragma once

#include "framework/core/Names.h"

namespace game
{

// A few words on a plate that is as wide as they are. Where it would get too wide, they get smaller.
class Tip : public Component
{
public:
    void Say(const std::string& words);

private:
    const float _widest = node.size.x, _fontSize = node.font.size;
};

} // namespace game
