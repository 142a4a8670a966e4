/*
 * Fits a text and its background into the node's initial width.
 */
#include "game/screens/common/Tip.h"

#include <algorithm>

namespace game
{

void Tip::ShowText(const std::string& text)
{
    constexpr float Padding = 54; // horizontal padding on each side
    const float maxTextWidth = _maxWidth - 2 * Padding;
    node.text = text;
    node.font.size = _fontSize;
    // With a _maxWidth of 608, 500 remain for text: one 1000 wide gets half the font size.
    if (float width = node.TextSize().x; width > maxTextWidth)
        node.font.size = _fontSize * maxTextWidth / width;
    node.size.x = std::min(node.TextSize().x, maxTextWidth) + 2 * Padding;
}

} // namespace game
