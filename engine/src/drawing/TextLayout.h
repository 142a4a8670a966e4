#pragma once

#include "drawing/Drawable.h"
#include "drawing/Markup.h"
#include "engine/tree/Font.h"
#include "engine/values/Rect.h"

namespace engine
{

// Makes these fonts available by their family names, instead of those of the last call.
void SetFontFiles(const std::vector<std::string>& files);

// A text with its layout: wrapped, aligned, and measured in canvas units without rounding, so that line
// breaks don't depend on the resolution.
class TextLayout : public Drawable
{
public:
    // Returns the layout from a cache if it can. A side of `room` that is 0 has no limit.
    static std::shared_ptr<const TextLayout> Of(const std::string& text, const Font& font, Vec2 room);

    TextLayout(const std::string& text, const Font& font, Vec2 room);

    Vec2 Size() const { return _size; }         // of the lines, without the margins
    Vec2 CursorPosition() const;                // center of the text cursor, from the upper left
    Edges Margins() const { return _margins; }  // for outline, shadow and overhanging glyphs
    Brush BrushFor(Vec2 pixels) const override; // `pixels` includes the margins

private:
    // Font size of the Pango layout. Other sizes are scaled from it, as each would load the font again.
    static constexpr float PangoFontSize = 100;

    struct Line
    {
        PangoLayoutLine* glyphs;
        Vec2 start; // on the baseline, from the upper left
        float width;
    };

    void ShrinkToFit(Vec2 room);
    void Balance();
    void LayOut(float fontSize, float width, PangoWrapMode wrap = PANGO_WRAP_WORD_CHAR);
    std::vector<Line> Lines() const;
    void Measure();

    // Pango units per canvas unit.
    float Unit() const { return PANGO_SCALE * PangoFontSize / _font.size; }

    Markup _markup;
    Font _font;
    Owned<PangoLayout, g_object_unref> _layout;
    Vec2 _size;
    Edges _margins;
};

} // namespace engine
