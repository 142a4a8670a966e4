/*
 * Lays out text with Pango and turns it into vector paths. TextLayout::Of answers from a cache or
 * constructs a layout; the constructor runs LayOut, then ShrinkToFit and Balance where the font
 * asks for them, and last Measure, which needs the final lines. BrushFor reads the result through
 * Lines and hands the glyphs to a GlyphPainter. Pango works at one fixed font size, and Unit
 * converts its results to canvas units. The shared Pango context and the caches have no lock, so
 * calls must not overlap on several threads.
 */
#include "drawing/TextLayout.h"

#include "drawing/GlyphPainter.h"
#include "engine/host/Log.h"
#include "engine/tree/Node.h"
#include <algorithm>
#include <cmath>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>
#include <set>
#include <unordered_map>

namespace engine
{

static constexpr float MinScale = 0.8f; // smallest scale before lines are wrapped instead

// Hinting and rounding are off so that glyph widths grow in proportion to the font size: LayOut
// measures at one size and scales the result to others. `fonts` is declared first, as `context` is
// made from it.
static PangoContext* Fonts()
{
    static Owned<PangoFontMap, g_object_unref> fonts(pango_cairo_font_map_new());
    static Owned<PangoContext, g_object_unref> context = [] {
        Owned<PangoContext, g_object_unref> made(pango_font_map_create_context(fonts.get()));
        Owned<cairo_font_options_t, cairo_font_options_destroy> options(cairo_font_options_create());
        cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options.get(), CAIRO_HINT_METRICS_OFF);
        pango_cairo_context_set_font_options(made.get(), options.get());
        pango_context_set_round_glyph_positions(made.get(), false);
        return made;
    }();
    return context.get();
}

static void WarnIfMissing(const std::string& family)
{
    // `insert` tells whether the family is new, so each one is looked up once.
    static std::set<std::string> known;
    if (known.insert(family).second &&
        !pango_font_map_get_family(pango_context_get_font_map(Fonts()), family.c_str()))
        Log::Warning("Font '" + family + "' isn't installed: another one is used");
}

TextLayout::TextLayout(const std::string& text, const Font& font, Vec2 room)
    : _markup(text, font.hasTags), _font(font), _layout(pango_layout_new(Fonts()))
{
    WarnIfMissing(font.family);
    pango_layout_set_text(_layout.get(), _markup.text.c_str(), -1);
    pango_layout_set_attributes(_layout.get(), _markup.attributes.get());
    if (font.lineSpacing != 1)
        pango_layout_set_line_spacing(_layout.get(), font.lineSpacing);
    LayOut(font.size, font.wraps ? room.x : 0);
    if (font.shrinks)
        ShrinkToFit(room);
    if (font.wraps && font.align.x == 0.5f)
        Balance();
    Measure();
}

// Sets the font and the width, then measures. Only Unit() depends on the font size: at size 20 a
// canvas unit is 1024 * 100 / 20 = 5120 Pango units, so a width of 200 becomes 200.1 * 5120. A
// width of 0 or less means no wrapping. _font.size must be set first, because Unit() divides by
// it, which the minimum of 1 keeps possible.
void TextLayout::LayOut(float fontSize, float width, PangoWrapMode wrap)
{
    _font.size = std::max(1.f, fontSize);
    Owned<PangoFontDescription, pango_font_description_free> description(pango_font_description_new());
    pango_font_description_set_family(description.get(),
                                      (_font.family + ", Noto Sans, WenQuanYi Micro Hei").c_str());
    pango_font_description_set_weight(description.get(),
                                      _font.bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_absolute_size(description.get(), PangoFontSize * PANGO_SCALE);
    pango_layout_set_font_description(_layout.get(), description.get());
    pango_layout_set_wrap(_layout.get(), wrap);
    float slack = 0.1f; // a node that is as wide as its text must not wrap it
    pango_layout_set_width(_layout.get(), width > 0 ? int((width + slack) * Unit()) : -1);
    int high = 0, wide = 0;
    pango_layout_get_size(_layout.get(), &wide, &high);
    _size = {wide / Unit(), high / Unit()};
}

// Shrinks the text until it fits. Its lines are wrapped only where they would shrink below MinScale.
void TextLayout::ShrinkToFit(Vec2 room)
{
    auto fits = [&] {
        return (room.x <= 0 || _size.x <= room.x + 0.1f) && (room.y <= 0 || _size.y <= room.y + 0.1f);
    };
    // Example: at size 40 a text is 500 wide and the room 300, so `part` is 0.6. That is below
    // MinScale, so wrapped layouts are tried at 40, 38, 36.1 and so on while the size is above 24.
    // If none fits, the text gets size 24 without wrapping.
    float full = _font.size, part = 1;
    LayOut(full, 0);
    if (room.x > 0)
        part = std::min(part, room.x / _size.x);
    if (room.y > 0)
        part = std::min(part, room.y / _size.y);
    if (_font.wraps && part < MinScale)
        for (float shorter = 1; shorter > part; shorter *= 0.95f)
        {
            // Breaks only between words: a word that is too long sticks out, so fits() fails and a
            // smaller size is tried.
            LayOut(full * shorter, room.x, PANGO_WRAP_WORD);
            if (fits())
                return;
        }
    LayOut(full * part, 0);
}

// Balances centered lines: finds the narrowest width that needs no more lines, so no word is left alone.
void TextLayout::Balance()
{
    const int lines = pango_layout_get_line_count(_layout.get());
    if (lines < 2 || pango_layout_get_width(_layout.get()) < 0)
        return;
    // Each call lays the text out anew, so the layout is that of the last width tried, whether it
    // suits or not.
    auto suits = [&](float width) {
        LayOut(_font.size, width, PANGO_WRAP_WORD);
        return pango_layout_get_line_count(_layout.get()) == lines && _size.x <= width + 0.2f;
    };
    const float widest = _size.x;
    float width = widest, tooNarrow = widest / 2;
    if (!suits(widest)) // a word is longer than a line
        return LayOut(_font.size, widest);
    // A bisection in which `width` always suits. From 200 it tests 150 first and stops after five
    // halvings, when the gap is 100 / 32 = 3.125, which is within 200 / 50 = 4.
    while (width - tooNarrow > widest / 50)
    {
        float middle = (width + tooNarrow) / 2;
        (suits(middle) ? width : tooNarrow) = middle;
    }
    // The last width tested may have been too narrow.
    suits(width);
}

// The `glyphs` pointers belong to _layout and end with its next LayOut. There is at least one
// line, even for an empty text, which the callers of back() rely on.
std::vector<TextLayout::Line> TextLayout::Lines() const
{
    std::vector<Line> lines;
    Owned<PangoLayoutIter, pango_layout_iter_free> iter(pango_layout_get_iter(_layout.get()));
    do
    {
        PangoLayoutLine* line = pango_layout_iter_get_line_readonly(iter.get());
        PangoRectangle logical;
        pango_layout_line_get_extents(line, nullptr, &logical);
        float width = logical.width / Unit();
        // Aligns the line within the widest one: 60 of 100 starts at 20 if align.x is 0.5, and at
        // 40 if it is 1.
        float x = (_size.x - width) * _font.align.x - logical.x / Unit();
        lines.push_back({line, {x, pango_layout_iter_get_baseline(iter.get()) / Unit()}, width});
    } while (pango_layout_iter_next_line(iter.get()));
    return lines;
}

Vec2 TextLayout::CursorPosition() const
{
    const std::vector<Line> lines = Lines();
    const Line& last = lines.back();
    const bool endsAtLeft = last.glyphs->resolved_dir == PANGO_DIRECTION_RTL;
    // Takes all lines as equally high: two lines of 48 in total put the cursor at 48 - 12 = 36.
    const float lineHeight = _size.y / float(lines.size());
    return {last.start.x + (endsAtLeft ? 0 : last.width), _size.y - lineHeight / 2};
}

void TextLayout::Measure()
{
    Vec2 min, max = _size;
    for (const Line& line : Lines())
    {
        PangoRectangle ink;
        pango_layout_line_get_extents(line.glyphs, &ink, nullptr);
        Vec2 from = line.start + Vec2{ink.x / Unit(), ink.y / Unit()};
        min = {std::min(min.x, from.x), std::min(min.y, from.y)};
        max = {std::max(max.x, from.x + ink.width / Unit()), std::max(max.y, from.y + ink.height / Unit())};
    }
    GlyphPainter painter{_font};
    if (_font.underline > 0)
        max.y = std::max(max.y, Lines().back().start.y + painter.UnderlineDepth() + _font.underline);
    const float around = _font.outline + painter.BoldWidth() + 1;
    _margins = {around - min.x, around + max.y - _size.y, around + max.x - _size.x, around - min.y};
    if (!_font.shadow)
        return;
    // Offset and spread are given in font sizes. A positive offset.y points up, against the
    // layout's y, so it widens the top. At size 20, an offset.x of 0.1 and a spread of 0.05 give 2
    // and 1: the right grows by 3, the left by nothing.
    const Vec2 offset = _font.shadowOffset * _font.size;
    const float spread = _font.shadowSpread * _font.size;
    _margins.left += std::max(0.f, spread - offset.x);
    _margins.right += std::max(0.f, spread + offset.x);
    _margins.bottom += std::max(0.f, spread - offset.y);
    _margins.top += std::max(0.f, spread + offset.y);
}

// ---------------------------------------------------------------- drawing

static Color ColorOf(const PangoLayoutRun& run, Color defaultValue)
{
    for (GSList* each = run.item->analysis.extra_attrs; each; each = each->next)
        if (auto* color = pango_attribute_as_color(static_cast<PangoAttribute*>(each->data)))
            return {color->color.red / 65535.f, color->color.green / 65535.f, color->color.blue / 65535.f};
    return defaultValue;
}

// Records what `trace` adds to the path, without painting. Cairo keeps a path in device
// coordinates but copies it out in user coordinates, so the identity matrix makes the copy include
// the scale that `trace` has set: 100 at a scale of 0.2 comes out as 20.
static std::shared_ptr<cairo_path_t> PathOf(const Brush& trace)
{
    Surface nowhere(cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr));
    Context context(cairo_create(nowhere.get()));
    // The current point is where Pango puts the origin of the glyphs.
    cairo_move_to(context.get(), 0, 0);
    trace(context.get());
    cairo_identity_matrix(context.get());
    return {cairo_copy_path(context.get()), cairo_path_destroy};
}

static std::shared_ptr<cairo_path_t> LettersOf(const PangoLayoutRun& run, float scale)
{
    return PathOf([&](cairo_t* context) {
        cairo_scale(context, scale, scale);
        pango_cairo_glyph_string_path(context, run.item->analysis.font, run.glyphs);
    });
}

// The bar is drawn with the stroke of bold letters, so it is thinner by the width of that stroke.
static GlyphPainter::Run UnderlineOf(const GlyphPainter& painter, Vec2 baseline, float width)
{
    const float bold = painter.BoldWidth(), high = std::max(0.f, painter.font.underline - bold);
    auto bar =
        PathOf([&](cairo_t* context) { cairo_rectangle(context, bold / 2, bold / 2, width - bold, high); });
    return {bar, painter.font.color, baseline + Vec2{0, painter.UnderlineDepth()}};
}

Brush TextLayout::BrushFor(Vec2 pixels) const
{
    // Only the height counts: 48 units of text with margins of 2 and 2 on 104 pixels give 2 pixels
    // per unit.
    GlyphPainter painter{_font, pixels.y / (_margins.top + _size.y + _margins.bottom)};
    for (const Line& line : Lines())
    {
        const Vec2 start = line.start + Vec2{_margins.left, _margins.top};
        Vec2 at = start;
        for (GSList* each = line.glyphs->runs; each; each = each->next)
        {
            auto& run = *static_cast<PangoLayoutRun*>(each->data);
            painter.runs.push_back(
                {LettersOf(run, _font.size / PangoFontSize), ColorOf(run, _font.color), at});
            at.x += pango_glyph_string_get_width(run.glyphs) / Unit();
        }
        if (_font.underline > 0 && line.width > 0)
            painter.runs.push_back(UnderlineOf(painter, start, line.width));
    }
    return painter;
}

// ---------------------------------------------------------------- cache

namespace
{

struct CacheKey
{
    std::string text;
    Font font;
    Vec2 room;

    friend bool operator==(const CacheKey&, const CacheKey&) = default;
};

struct CacheKeyHash
{
    // Hashes only a part of the key. Keys that differ elsewhere, such as in color, share a hash
    // and are told apart by ==.
    size_t operator()(const CacheKey& key) const
    {
        size_t text = std::hash<std::string>()(key.text);
        return text ^ std::hash<float>()(key.font.size + key.room.x * 8191);
    }
};

} // namespace

// A cache of two generations: when `young` is full, it replaces `old`, which drops what was not used since.
static std::unordered_map<CacheKey, std::shared_ptr<const TextLayout>, CacheKeyHash> young, old;

void SetFontFiles(const std::vector<std::string>& files)
{
    static std::vector<std::string> known;
    if (std::exchange(known, files) == files)
        return; // the rest is slow
    FcConfigAppFontClear(nullptr);
    for (const std::string& file : files)
        FcConfigAppFontAddFile(nullptr, reinterpret_cast<const FcChar8*>(file.c_str()));
    // Pango caches the fonts it knows, so it has to be told of the change.
    pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(pango_context_get_font_map(Fonts())));
    young.clear(); // texts would be drawn with the new fonts, but were measured with the old ones
    old.clear();
}

std::shared_ptr<const TextLayout> TextLayout::Of(const std::string& text, const Font& font, Vec2 room)
{
    static constexpr size_t MaxCached = 300;
    // Sides that can't affect the layout are 0 in the key, so that calls with different rooms
    // share it: {300, 40} becomes {300, 0} for a font that only wraps, and {0, 0} for one that
    // neither wraps nor shrinks. The layout is built from this room too, so it suits all of those
    // calls.
    CacheKey key{text, font, {font.wraps || font.shrinks ? room.x : 0, font.shrinks ? room.y : 0}};
    auto found = young.find(key);
    if (found != young.end())
        return found->second;
    if (young.size() >= MaxCached)
        old = std::exchange(young, {});
    auto known = old.find(key);
    auto layout = known != old.end() ? known->second : std::make_shared<TextLayout>(text, font, key.room);
    return young[std::move(key)] = layout;
}

Vec2 Node::TextSize(float width) const
{
    if (text.empty())
        return {};
    // Shrinking would hide how much room the text needs at its full size.
    Font unshrunk = font;
    unshrunk.shrinks = false;
    return TextLayout::Of(text, unshrunk, {width, 0})->Size();
}

} // namespace engine
