#pragma once

#include "drawing/Drawable.h"
#include "engine/tree/Font.h"
#include <vector>

namespace engine
{

// Draws glyphs in the style of a Font: bold, outline, shadow, gradient, underline.
struct GlyphPainter
{
    struct Run
    {
        std::shared_ptr<cairo_path_t> letters; // glyph outlines, relative to the start of the baseline
        Color color;
        Vec2 start;
    };

    Font font;
    float scale = 1; // pixels per canvas unit
    std::vector<Run> runs{};

    float BoldWidth() const { return font.bold ? font.size * 0.03f : 0; } // of the stroke around letters
    float UnderlineDepth() const { return font.size * 0.1f; }             // below the baseline

    void operator()(cairo_t* context) const; // a Brush

private:
    void DrawShadow(cairo_t* context) const;
    void DrawOutline(cairo_t* context, const Run& run) const;
    void DrawLetters(cairo_t* context, const Run& run) const;
    void SetGradient(cairo_t* context, const Run& run) const;
};

} // namespace engine
