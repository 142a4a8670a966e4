#pragma once

#include "drawing/Markup.h"
#include "drawing/Motif.h"
#include "engine/core/Font.h"
#include "engine/core/Rect.h"

namespace engine
{

// A text, set in lines. It is measured in canvas units without rounding, so that its lines break at the same
// places however large it is drawn.
class Lettering : public Motif
{
public:
    // The recently used ones are kept. A side of `room` that is 0 is endless.
    static std::shared_ptr<const Lettering> Of(const std::string& text, const Font& font, Vec2 room);

    Lettering(const std::string& text, const Font& font, Vec2 room);

    Vec2 Size() const { return _size; }         // of its lines
    Vec2 End() const;                           // the middle of the next letter's place, from the upper left
    Edges Margins() const { return _margins; }  // what is drawn beyond them: outline, shadow, long tails
    Brush BrushFor(Vec2 pixels) const override; // the margins included

private:
    // All sizes are scaled from one, or fonts would be looked up anew for each.
    static constexpr float SetSize = 100;

    struct Line
    {
        PangoLayoutLine* glyphs;
        Vec2 start; // on the baseline, from the upper left
        float width;
    };

    void Fit(Vec2 room);
    void Balance();
    void Set(float size, float width, PangoWrapMode wrap = PANGO_WRAP_WORD_CHAR);
    std::vector<Line> Lines() const;
    void Measure();

    // What the layout measures for one canvas unit.
    float Unit() const { return PANGO_SCALE * SetSize / _font.size; }

    Markup _markup;
    Font _font;
    Owned<PangoLayout, g_object_unref> _layout;
    Vec2 _size;
    Edges _margins;
};

} // namespace engine
