#include "engine/core/Node.h"
#include <cmath>

namespace engine
{

// Letters half as wide as they are high; lines break anywhere.
Vec2 Node::TextSize(float width) const
{
    if (text.empty())
        return {};
    float letter = font.size / 2;
    float natural = text.size() * letter;
    float lines = width > 0 && font.wraps ? std::ceil(natural / std::max(letter, width)) : 1;
    return {lines > 1 ? width : natural, lines * font.size * 1.2f * font.lineSpacing};
}

} // namespace engine
