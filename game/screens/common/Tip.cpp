#include "game/screens/common/Tip.h"

#include <algorithm>

namespace game
{

void Tip::Say(const std::string& words)
{
    constexpr float Rim = 54; // horizontal padding on each side
    const float room = _widest - 2 * Rim;
    node.text = words;
    node.font.size = _fontSize;
    if (float width = node.TextSize().x; width > room)
        node.font.size = _fontSize * room / width;
    node.size.x = std::min(node.TextSize().x, room) + 2 * Rim;
}

} // namespace game
