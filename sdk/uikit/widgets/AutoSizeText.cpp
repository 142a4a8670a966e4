#include "sdk/uikit/widgets/AutoSizeText.h"

#include <algorithm>

namespace sdk
{

AutoSizeText::AutoSizeText()
{
    node.fitsHeight = true;
}

// Measures the text, since the line height depends on the script.
void AutoSizeText::Fit()
{
    node.font.shrinks = false;
    const float lines = 1 + float(std::ranges::count(node.text, '\n'));
    node.maxSize.y = float(_maxLine) * node.TextSize().y / lines + 1;
    node.font.shrinks = node.TextSize(node.Area().Size().x).y > node.maxSize.y;
}

} // namespace sdk
