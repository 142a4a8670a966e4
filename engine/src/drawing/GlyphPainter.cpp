/*
 * Paints runs of glyph outlines in layers: the shadow of all runs, then their outlines, then the
 * letters, so that no outline covers the letters of a neighboring run. Each layer adds the path of
 * a run anew with AddPath, which changes the transformation and so needs a save and restore around
 * it. After it, lengths are in canvas units.
 */
#include "drawing/GlyphPainter.h"

#include <algorithm>
#include <cmath>

namespace engine
{

static constexpr float CapitalHeight = 0.7f; // relative to the font size

using Pattern = Owned<cairo_pattern_t, cairo_pattern_destroy>;

static void SetColor(cairo_t* context, Color color)
{
    cairo_set_source_rgba(context, color.r, color.g, color.b, color.a);
}

// Adds the glyph outlines to the path, in canvas units. Baselines are on whole pixels, for sharp edges.
static void AddPath(cairo_t* context, const GlyphPainter::Run& run, float scale)
{
    // Moves in pixels before scaling; the other way round, the rounding would not hit whole
    // pixels.
    cairo_translate(context, run.start.x * scale, std::round(run.start.y * scale));
    cairo_scale(context, scale, scale);
    cairo_new_path(context);
    cairo_append_path(context, run.letters.get());
}

static void Stroke(cairo_t* context, float width)
{
    cairo_set_line_width(context, width);
    cairo_stroke(context);
}

// Draws the shadow as a group, so that its alpha doesn't add up where letters touch.
void GlyphPainter::DrawShadow(cairo_t* context) const
{
    cairo_push_group(context);
    for (const Run& run : runs)
    {
        cairo_save(context);
        AddPath(context, run, scale);
        // The shadow's alpha is left out here, and applied once to the finished group.
        SetColor(context, {font.shadow->r, font.shadow->g, font.shadow->b});
        cairo_fill_preserve(context);
        Stroke(context, BoldWidth() + 2 * (font.outline + font.shadowSpread * font.size));
        cairo_restore(context);
    }
    cairo_pop_group_to_source(context);
    cairo_paint_with_alpha(context, font.shadow->a);
}

void GlyphPainter::DrawOutline(cairo_t* context, const Run& run) const
{
    cairo_save(context);
    AddPath(context, run, scale);
    SetColor(context, font.outlineColor);
    // A stroke is centered on the edge of the letter, so only half of it shows outside; hence the
    // factor 2. A bold font of size 40 with an outline of 3 gets 1.2 + 6 = 7.2, of which 3.6 lie
    // outside.
    Stroke(context, BoldWidth() + 2 * font.outline);
    cairo_restore(context);
}

void GlyphPainter::SetGradient(cairo_t* context, const Run& run) const
{
    // Relative to the baseline of this run. With `fadesOnce`, all runs share one gradient: for
    // size 40 and baselines at 0 and 50, it goes from -28 to 50 in the first run and from -78 to 0
    // in the second, which is the same place.
    float first = font.fadesOnce ? runs.front().start.y - run.start.y : 0;
    float last = font.fadesOnce ? runs.back().start.y - run.start.y : 0;
    Color upper = run.color, lower = *font.lowerColor;
    Pattern gradient(cairo_pattern_create_linear(0, first - font.size * CapitalHeight, 0, last));
    cairo_pattern_add_color_stop_rgba(gradient.get(), 0, upper.r, upper.g, upper.b, upper.a);
    cairo_pattern_add_color_stop_rgba(gradient.get(), 1, lower.r, lower.g, lower.b, lower.a);
    cairo_set_source(context, gradient.get());
}

// Letters with a gradient are drawn through a mask: translucent colors would add up below the stroke.
void GlyphPainter::DrawLetters(cairo_t* context, const Run& run) const
{
    cairo_save(context);
    AddPath(context, run, scale);
    if (font.lowerColor)
        cairo_push_group_with_content(context, CAIRO_CONTENT_ALPHA);
    SetColor(context, run.color);
    cairo_fill_preserve(context);
    Stroke(context, BoldWidth());
    if (font.lowerColor)
    {
        // Popping the group brings back the transformation set by AddPath, in which SetGradient
        // places its colors.
        Pattern letters(cairo_pop_group(context));
        SetGradient(context, run);
        cairo_mask(context, letters.get());
    }
    cairo_restore(context);
}

// Keeps a shadow apart from small letters, too.
static float ShadowPixels(float offset)
{
    // At least one pixel, and whole ones, so that baselines stay sharp: 0.3 becomes 1, and -2.6
    // becomes -3.
    return offset == 0 ? 0 : std::copysign(std::max(1.f, std::round(std::abs(offset))), offset);
}

void GlyphPainter::operator()(cairo_t* context) const
{
    cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
    if (font.shadow)
    {
        const Vec2 offset = font.shadowOffset * (font.size * scale);
        // The offset of the font points up, but y in cairo points down.
        const double x = ShadowPixels(offset.x), y = ShadowPixels(-offset.y);
        cairo_translate(context, x, y);
        DrawShadow(context);
        cairo_translate(context, -x, -y);
    }
    if (font.outline > 0)
        for (const Run& run : runs)
            DrawOutline(context, run);
    for (const Run& run : runs)
        DrawLetters(context, run);
}

} // namespace engine
