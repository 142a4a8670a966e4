#pragma once

#include "engine/values/Color.h"
#include <optional>
#include <string>

namespace engine
{

// The text style of a node: font, colors, alignment, wrapping and effects. Lengths are in canvas units.
struct Font
{
    std::string family = "Quicksand"; // fallback fonts: Noto Sans, WenQuanYi Micro Hei
    float size = 42;
    bool bold = true; // slightly heavier than the bold weight of the family
    Color color;
    std::optional<Color> lowerColor; // vertical gradient from `color` to this color, on each line
    bool fadesOnce = false;          // one gradient over the whole text instead of one per line
    Vec2 align{0.5f, 0.5f};          // alignment in the node: 0, 0 is the lower left, 1, 1 the upper right
    float lineSpacing = 1;           // factor of the normal line height
    bool hasTags = true;             // whether "<color=#RRGGBB>" and "</color>" color the text between them
    bool wraps = true;
    bool shrinks = false; // auto-size: shrinks the text to fit the node; wraps lines only below 80 %
    float outline = 0;    // width of the outline around the letters
    Color outlineColor;
    std::optional<Color> shadow;  // color of the drop shadow
    Vec2 shadowOffset{0, -0.06f}; // in font sizes
    float shadowSpread = 0;       // how far the shadow reaches around the letters, in font sizes
    float underline = 0;          // thickness; colored, outlined and shadowed like the letters

    void Fields(auto& field)
    {
        field("family", family), field("size", size), field("bold", bold), field("color", color);
        field("lowerColor", lowerColor), field("fadesOnce", fadesOnce), field("align", align);
        field("lineSpacing", lineSpacing), field("wraps", wraps), field("shrinks", shrinks);
        field("outline", outline), field("outlineColor", outlineColor), field("shadow", shadow);
        field("shadowOffset", shadowOffset), field("shadowSpread", shadowSpread);
        field("underline", underline), field("hasTags", hasTags);
    }

    friend bool operator==(const Font&, const Font&) = default;
};

} // namespace engine
