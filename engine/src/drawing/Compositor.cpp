#include "drawing/Compositor.h"

#include <algorithm>
#include <cmath>

namespace engine
{

// A segment of one side of a quad (0 to 1), and the range of the drawing that it shows, in pixels.
struct Compositor::Stretch
{
    float from = 0, to = 1, drawnFrom = 0, drawnTo = 0;

    // Clips the segment to `begin` and `end`, and the range of the drawing with it.
    Stretch Cut(float begin, float end) const
    {
        begin = std::max(from, begin);
        end = std::min(to, end);
        float drawn = (drawnTo - drawnFrom) / (to - from);
        return {begin, end, drawnFrom + (begin - from) * drawn, drawnTo - (to - end) * drawn};
    }

    // Nine-slice scaling along one side; all lengths are in pixels of the drawing. The borders keep their
    // length, unless the side is too short for them. The center is sampled from the middle of its first
    // pixel to the middle of its last, so that filtering doesn't mix the borders into it.
    static std::vector<Stretch> Slices(float length, float drawn, float first, float last)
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

static void StretchToPixels(Look& look)
{
    if (look.stretches && look.steady && look.spot.Upright())
        look.spot = {look.spot.corner, WholePixels(look.spot.right), WholePixels(look.spot.down)};
}

// The visible part of the bounding box, in pixels relative to the box. It has a margin of one pixel, as the
// box may still be moved to whole pixels.
static SDL_Rect SeenOf(const Look& look)
{
    SDL_FRect box = look.spot.Box();
    int left = int(std::floor(box.x)), top = int(std::floor(box.y));
    SDL_Rect around{left, top, int(std::ceil(box.w)) + 1, int(std::ceil(box.h)) + 1}, seen;
    if (box.w <= 0 || box.h <= 0 || !SDL_IntersectRect(&around, &look.clip, &seen))
        return {};
    return {seen.x - left - 1, seen.y - top - 1, seen.w + 2, seen.h + 2};
}

void Compositor::AddPlain(Look look)
{
    StretchToPixels(look);
    Put(look, nullptr, {{}}, {{}});
}

void Compositor::Add(const std::shared_ptr<const Drawable>& motif, Look look)
{
    StretchToPixels(look);
    SDL_Rect seen = SeenOf(look);
    if (SDL_RectEmpty(&seen))
        return;
    const Spot& spot = look.spot;
    Vec2 usual = spot.Size() * (look.usualScale / look.scale);
    bool canBeCut = look.fill == Vec2{1, 1} || (spot.Upright() && spot.right.x > 0);
    const Drawing& drawing =
        look.steady && canBeCut
            ? _drawings.Exact(motif, spot, seen)
            : _drawings.Rough(motif, spot.Size(), look.stretches ? WholePixels(usual) : usual);
    if (!Near(drawing.right, spot.right) || !Near(drawing.down, spot.down))
    {
        Vec2 size = drawing.Size();
        return Put(look, &drawing, {{0, 1, 0, size.x}}, {{0, 1, 0, size.y}});
    }
    SDL_FRect box = spot.Box();
    SDL_Rect whole = drawing.Whole(), part = drawing.part;
    auto stretch = [](float from, float length, float all) -> Stretch {
        return {from / all, (from + length) / all, from, from + length};
    };
    look.spot = {{box.x, box.y}, {float(whole.w), 0}, {0, float(whole.h)}};
    Put(look, &drawing, {stretch(part.x, part.w, whole.w)}, {stretch(part.y, part.h, whole.h)});
}

void Compositor::AddSliced(const std::shared_ptr<const Drawable>& motif, Vec2 size, Edges slices, Look look)
{
    StretchToPixels(look);
    SDL_Rect seen = SeenOf(look);
    if (SDL_RectEmpty(&seen))
        return;
    Vec2 now = WholePixels(size * look.scale);
    const Drawing& drawing =
        look.steady ? _drawings.Exact(motif, {{}, {now.x, 0}, {0, now.y}}, {0, 0, int(now.x), int(now.y)})
                    : _drawings.Rough(motif, now, WholePixels(size * look.usualScale));
    Vec2 drawn = drawing.Size(), all = look.spot.Size(), unit{drawn.x / size.x, drawn.y / size.y};
    Put(look, &drawing,
        Stretch::Slices(all.x * drawn.x / now.x, drawn.x, slices.left * unit.x, slices.right * unit.x),
        Stretch::Slices(all.y * drawn.y / now.y, drawn.y, slices.top * unit.y, slices.bottom * unit.y));
}

void Compositor::Put(const Look& look, const Drawing* drawing, const std::vector<Stretch>& across,
                     const std::vector<Stretch>& down)
{
    bool onPixels = !look.creeps && look.spot.Upright();
    auto corner = [&](float x, float y) {
        Vec2 at = look.spot({x, y});
        return onPixels ? Vec2{std::round(at.x), std::round(at.y)} : at;
    };
    for (const Stretch& high : down)
    {
        Stretch y = high.Cut(1 - look.fill.y, 1);
        for (const Stretch& wide : across)
        {
            Stretch x = wide.Cut(0, look.fill.x);
            std::array corners{corner(x.from, y.from), corner(x.to, y.from), corner(x.to, y.to),
                               corner(x.from, y.to)};
            bool isThere =
                x.from < x.to && y.from < y.to && corners[0] != corners[1] && corners[0] != corners[3];
            if (isThere)
                _stamps.push_back(
                    {drawing,
                     corners,
                     {x.drawnFrom, y.drawnFrom, x.drawnTo - x.drawnFrom, y.drawnTo - y.drawnFrom},
                     look.color,
                     look.clip});
        }
    }
}

// ---------------------------------------------------------------- dirty rectangles

// Adds a dirty rectangle. Merges those that overlap, and keeps six at most.
static void AddArea(std::vector<SDL_Rect>& areas, SDL_Rect area)
{
    constexpr size_t Many = 6;
    for (size_t i = 0; i < areas.size() && !SDL_RectEmpty(&area);)
    {
        if (!SDL_HasIntersection(&areas[i], &area) && areas.size() < Many)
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

// Returns dirty rectangles: the bounds of all stamps that were added, removed or changed. If the number of
// stamps differs, all between the common beginning and the common end count as changed.
static std::vector<SDL_Rect> Differences(const std::vector<Stamp>& before, const std::vector<Stamp>& now)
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
    for (auto stamp = newFrom; stamp != newTo; ++stamp)
        if (!isPaired || !(*stamp == oldFrom[stamp - newFrom]))
            AddArea(areas, stamp->Box());
    return areas;
}

std::vector<SDL_Rect> Compositor::Finish()
{
    _drawings.Finish();
    std::vector<SDL_Rect> changed = Differences(_shown, _stamps);
    if (!changed.empty())
        _canvas.Put(_stamps, changed);
    _shown = std::exchange(_stamps, {});
    return changed;
}

} // namespace engine
