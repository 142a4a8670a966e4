#include "drawing/Compositor.h"

#include <algorithm>
#include <cmath>

namespace engine
{

// A segment of one side of a quad (0 to 1), and the range of the raster that it shows, in pixels.
struct Compositor::Segment
{
    float from = 0, to = 1, drawnFrom = 0, drawnTo = 0;

    // Clips the segment to `begin` and `end`, and the range of the raster with it.
    Segment Cut(float begin, float end) const
    {
        begin = std::max(from, begin);
        end = std::min(to, end);
        float drawn = (drawnTo - drawnFrom) / (to - from);
        return {begin, end, drawnFrom + (begin - from) * drawn, drawnTo - (to - end) * drawn};
    }

    // Nine-slice scaling along one side; all lengths are in pixels of the raster. The borders keep their
    // length, unless the side is too short for them. The center is sampled from the middle of its first
    // pixel to the middle of its last, so that filtering doesn't mix the borders into it.
    static std::vector<Segment> Slices(float length, float drawn, float first, float last)
    {
        first = std::floor(first);
        last = std::floor(last);
        float squeeze = std::min(1.f, length / (first + last));
        float begin = std::floor(first * squeeze), end = length - std::floor(last * squeeze);
        float inner = std::max(1.f, drawn - first - last), edge = end - begin > inner ? 0.49f : 0;
        return {{0, begin / length, 0, first},
                {begin / length, end / length, first + edge, first + inner - edge},
                {end / length, 1, drawn - last, drawn}};
    }
};

static void StretchToPixels(DrawStyle& style)
{
    if (style.stretches && style.steady && style.quad.Upright())
        style.quad = {style.quad.corner, WholePixels(style.quad.right), WholePixels(style.quad.down)};
}

// The visible part of the bounding box, in pixels relative to the box. It has a margin of one pixel, as the
// box may still be moved to whole pixels.
static SDL_Rect VisiblePartOf(const DrawStyle& style)
{
    SDL_FRect box = style.quad.Box();
    int left = int(std::floor(box.x)), top = int(std::floor(box.y));
    SDL_Rect around{left, top, int(std::ceil(box.w)) + 1, int(std::ceil(box.h)) + 1}, seen;
    if (box.w <= 0 || box.h <= 0 || !SDL_IntersectRect(&around, &style.clip, &seen))
        return {};
    return {seen.x - left - 1, seen.y - top - 1, seen.w + 2, seen.h + 2};
}

void Compositor::AddPlain(DrawStyle style)
{
    StretchToPixels(style);
    AddCommands(style, nullptr, {{}}, {{}});
}

void Compositor::Add(const std::shared_ptr<const Drawable>& drawable, DrawStyle style)
{
    StretchToPixels(style);
    SDL_Rect seen = VisiblePartOf(style);
    if (SDL_RectEmpty(&seen))
        return;
    const Quad& quad = style.quad;
    Vec2 usual = quad.Size() * (style.usualScale / style.scale);
    bool canBeCut = style.fill == Vec2{1, 1} || (quad.Upright() && quad.right.x > 0);
    const Raster& raster =
        style.steady && canBeCut
            ? _cache.Exact(drawable, quad, seen)
            : _cache.Rough(drawable, quad.Size(), style.stretches ? WholePixels(usual) : usual);
    if (!Near(raster.right, quad.right) || !Near(raster.down, quad.down))
    {
        Vec2 size = raster.Size();
        return AddCommands(style, &raster, {{0, 1, 0, size.x}}, {{0, 1, 0, size.y}});
    }
    SDL_FRect box = quad.Box();
    SDL_Rect whole = raster.Whole(), part = raster.part;
    auto segment = [](float from, float length, float all) -> Segment {
        return {from / all, (from + length) / all, from, from + length};
    };
    style.quad = {{box.x, box.y}, {float(whole.w), 0}, {0, float(whole.h)}};
    AddCommands(style, &raster, {segment(part.x, part.w, whole.w)}, {segment(part.y, part.h, whole.h)});
}

void Compositor::AddSliced(const std::shared_ptr<const Drawable>& drawable, Vec2 size, Edges slices,
                           DrawStyle style)
{
    StretchToPixels(style);
    SDL_Rect seen = VisiblePartOf(style);
    if (SDL_RectEmpty(&seen))
        return;
    Vec2 now = WholePixels(size * style.scale);
    const Raster& raster =
        style.steady ? _cache.Exact(drawable, {{}, {now.x, 0}, {0, now.y}}, {0, 0, int(now.x), int(now.y)})
                     : _cache.Rough(drawable, now, WholePixels(size * style.usualScale));
    Vec2 drawn = raster.Size(), all = style.quad.Size(), unit{drawn.x / size.x, drawn.y / size.y};
    AddCommands(
        style, &raster,
        Segment::Slices(all.x * drawn.x / now.x, drawn.x, slices.left * unit.x, slices.right * unit.x),
        Segment::Slices(all.y * drawn.y / now.y, drawn.y, slices.top * unit.y, slices.bottom * unit.y));
}

void Compositor::AddCommands(const DrawStyle& style, const Raster* raster, const std::vector<Segment>& across,
                             const std::vector<Segment>& down)
{
    auto rounded = [](Vec2 at) { return Vec2{std::round(at.x), std::round(at.y)}; };
    bool onPixels = !style.movesSlowly && style.quad.Upright();
    Quad quad = style.quad;
    if (onPixels && style.steady) // has whole sides; rounding the edges of a part separately could stretch it
        quad.corner = rounded(quad.corner);
    auto corner = [&](float x, float y) { return onPixels ? rounded(quad({x, y})) : quad({x, y}); };
    for (const Segment& high : down)
    {
        Segment y = high.Cut(1 - style.fill.y, 1);
        for (const Segment& wide : across)
        {
            Segment x = wide.Cut(0, style.fill.x);
            std::array corners{corner(x.from, y.from), corner(x.to, y.from), corner(x.to, y.to),
                               corner(x.from, y.to)};
            bool isThere =
                x.from < x.to && y.from < y.to && corners[0] != corners[1] && corners[0] != corners[3];
            if (isThere)
                _commands.push_back(
                    {raster,
                     corners,
                     {x.drawnFrom, y.drawnFrom, x.drawnTo - x.drawnFrom, y.drawnTo - y.drawnFrom},
                     style.color,
                     style.clip});
        }
    }
}

// ---------------------------------------------------------------- dirty rectangles

// Adds a dirty rectangle. Merges those that overlap, and any two once there are too many.
static void AddArea(std::vector<SDL_Rect>& areas, SDL_Rect area)
{
    constexpr size_t MaxAreas = 6;
    for (size_t i = 0; i < areas.size() && !SDL_RectEmpty(&area);)
    {
        if (!SDL_HasIntersection(&areas[i], &area) && areas.size() < MaxAreas)
        {
            ++i;
            continue;
        }
        SDL_UnionRect(&areas[i], &area, &area);
        areas.erase(areas.begin() + long(i));
        i = 0;
    }
    if (!SDL_RectEmpty(&area))
        areas.push_back(area);
}

// Returns dirty rectangles: the bounds of all commands that were added, removed or changed. If the number of
// commands differs, all between the common beginning and the common end count as changed.
static std::vector<SDL_Rect> Differences(const std::vector<DrawCommand>& before,
                                         const std::vector<DrawCommand>& now)
{
    std::vector<SDL_Rect> areas;
    auto [oldFrom, newFrom] = std::ranges::mismatch(before, now);
    auto oldTo = before.end(), newTo = now.end();
    while (oldTo != oldFrom && newTo != newFrom && oldTo[-1] == newTo[-1])
        --oldTo, --newTo;
    bool isPaired = oldTo - oldFrom == newTo - newFrom;
    for (auto old = oldFrom; old != oldTo; ++old)
        if (!isPaired || !(*old == newFrom[old - oldFrom]))
            AddArea(areas, old->Box());
    for (auto command = newFrom; command != newTo; ++command)
        if (!isPaired || !(*command == oldFrom[command - newFrom]))
            AddArea(areas, command->Box());
    return areas;
}

std::vector<SDL_Rect> Compositor::Finish()
{
    _cache.Finish();
    std::vector<SDL_Rect> changed = Differences(_lastCommands, _commands);
    if (!changed.empty())
        _canvas.Draw(_commands, changed);
    _lastCommands = std::exchange(_commands, {});
    return changed;
}

} // namespace engine
