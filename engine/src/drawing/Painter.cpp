#include "drawing/Painter.h"

#include "drawing/Effect.h"
#include "drawing/Lettering.h"
#include "drawing/Sprite.h"
#include "engine/host/Device.h"
#include <algorithm>
#include <cmath>

namespace engine
{

static constexpr int SteadyFrames = 3; // until something is drawn anew for the size that it has come to

Painter::Painter(Canvas& canvas, Picture kind) : _canvas(canvas), _kind(kind), _drawings(canvas) {}

// What a turned clip cuts is cut by its bounds.
static std::vector<SDL_Rect> ClipsOnScreen(const Sights& sights, const Transform& toScreen,
                                           const SDL_Rect& screen)
{
    std::vector<SDL_Rect> clips;
    for (const Sights::Clip& clip : sights.clips)
    {
        Transform toPixels = toScreen * clip.toWorld;
        Vec2 size = clip.area.Size();
        SDL_FRect box = Spot{toPixels(clip.area.min), toPixels.x * size.x, toPixels.y * size.y}.Box();
        int left = int(std::round(box.x)), top = int(std::round(box.y));
        SDL_Rect own{left, top, int(std::round(box.x + box.w)) - left, int(std::round(box.y + box.h)) - top};
        SDL_Rect both{};
        SDL_IntersectRect(&own, clip.outer < 0 ? &screen : &clips[clip.outer], &both);
        clips.push_back(both);
    }
    clips.push_back(screen);
    return clips;
}

void Painter::Draw(const SDL_Rect& screen)
{
    Sights sights = LookAround();
    float unit = screen.w / ThisDevice().Canvas().x;
    _toScreen = {{unit, 0}, {0, -unit}, {screen.x + screen.w / 2.f, screen.y + screen.h / 2.f}};
    _clips = ClipsOnScreen(sights, _toScreen, screen);
    _posesBefore = std::exchange(_poses, {});
    _stamps.clear();
    for (const Sight& sight : sights.nodes)
    {
        PaintSprite(sight);
        PaintText(sight);
        PaintFlakes(sight);
    }
    _drawings.Finish();
    _canvas.Put(_stamps);
}

static Spot SpotOf(const Transform& toScreen, Rect area)
{
    Vec2 size = area.Size();
    return {toScreen({area.min.x, area.max.y}), toScreen.x * size.x, toScreen.y * -size.y};
}

// What appears in its usual size is expected to keep it.
Painter::Pose Painter::PoseOf(const Sight& sight)
{
    Pose pose{SpotOf(_toScreen * sight.toWorld, sight.area)};
    auto before = _posesBefore.find(sight.node);
    if (before == _posesBefore.end())
    {
        Vec2 usual = sight.area.Size() * _toScreen.x.x;
        pose.steadyFrames =
            Near(pose.spot.right, {usual.x, 0}) && Near(pose.spot.down, {0, usual.y}) ? SteadyFrames : 0;
    }
    else
    {
        const Pose& last = before->second;
        bool same = last.spot.right == pose.spot.right && last.spot.down == pose.spot.down;
        pose.steadyFrames = same ? last.steadyFrames + 1 : 0;
        float moved = Length(pose.spot.corner - last.spot.corner);
        pose.creeps = moved > 0 && moved < 1;
    }
    return _poses[sight.node] = pose;
}

Painter::Place Painter::PlaceOf(const Sight& sight, Rect area, Color color)
{
    Pose pose = PoseOf(sight);
    bool single = _kind == Picture::Single;
    color.a *= sight.alpha;
    Transform toScreen = _toScreen * sight.toWorld;
    return {.spot = SpotOf(toScreen, area),
            .usual = area.Size() * _toScreen.x.x,
            .scale = Length(toScreen.x),
            .steady = single || pose.steadyFrames >= SteadyFrames,
            .creeps = !single && pose.creeps,
            .clip = sight.clip < 0 ? _clips.back() : _clips[sight.clip],
            .color = color};
}

static Rect FittedInto(Rect area, Vec2 shape)
{
    Vec2 room = area.Size();
    Vec2 size = shape * std::min(room.x / shape.x, room.y / shape.y);
    return {area.Centre() - size / 2, area.Centre() + size / 2};
}

void Painter::PaintSprite(const Sight& sight)
{
    const Node& node = *sight.node;
    if (node.sprite.empty() || node.color.a * sight.alpha <= 0)
        return;
    bool plain = node.sprite == "white";
    std::shared_ptr<const Sprite> sprite = plain ? nullptr : Sprite::At(node.sprite);
    if (!plain && !sprite)
        return;
    Rect area = sprite && node.keepsShape ? FittedInto(sight.area, sprite->Size()) : sight.area;
    Place place = PlaceOf(sight, area, node.color);
    place.fill = node.fill;
    place.usual = WholePixels(place.usual);
    if (place.steady && place.spot.Upright())
        place.spot = {place.spot.corner, WholePixels(place.spot.right), WholePixels(place.spot.down)};
    if (plain)
        return Add(place, nullptr, {{}}, {{}});
    if (node.slices == Edges{})
        PaintWhole(sprite, place);
    else
        PaintSliced(sprite, sprite->Size(), node.slices, place);
}

void Painter::PaintText(const Sight& sight)
{
    const Node& node = *sight.node;
    if (node.text.empty() || sight.alpha <= 0)
        return;
    Vec2 room = sight.area.Size();
    std::shared_ptr<const Lettering> letters = Lettering::Of(node.text, node.font, room);
    Vec2 free = room - letters->Size();
    Vec2 corner = sight.area.min + Vec2{free.x * node.font.align.x, free.y * node.font.align.y};
    Edges more = letters->Margins();
    Rect area{corner - Vec2{more.left, more.bottom}, corner + letters->Size() + Vec2{more.right, more.top}};
    PaintWhole(letters, PlaceOf(sight, area, {}));
}

void Painter::PaintFlakes(const Sight& sight)
{
    for (const Flake& flake : FlakesAt(*sight.node))
    {
        std::shared_ptr<const Sprite> sprite = Sprite::At(flake.sprite);
        if (!sprite)
            continue;
        float angle = flake.rotation * 3.14159265f / 180, cosine = std::cos(angle), sine = std::sin(angle);
        Transform turned{Vec2{cosine, sine} * flake.scale, Vec2{-sine, cosine} * flake.scale, flake.at};
        Place place = PlaceOf(sight, {}, flake.color);
        place.spot = SpotOf(_toScreen * sight.toWorld * turned, {flake.size / -2, flake.size / 2});
        place.usual = flake.size * flake.largest * _toScreen.x.x;
        place.steady = _kind == Picture::Single;
        place.creeps = true;
        PaintWhole(sprite, place);
    }
}

// ---------------------------------------------------------------- from places to stamps

// The pixels of a box that can be seen, from its upper left.
static SDL_Rect SeenOf(const SDL_FRect& box, const SDL_Rect& clip)
{
    int left = int(std::floor(box.x)), top = int(std::floor(box.y));
    SDL_Rect around{left, top, int(std::ceil(box.w)) + 1, int(std::ceil(box.h)) + 1}, seen;
    if (!SDL_IntersectRect(&around, &clip, &seen))
        return {};
    return {seen.x - left, seen.y - top, seen.w, seen.h};
}

void Painter::PaintWhole(const std::shared_ptr<const Motif>& motif, Place place)
{
    SDL_FRect box = place.spot.Box();
    SDL_Rect seen = SeenOf(box, place.clip);
    if (SDL_RectEmpty(&seen))
        return;
    bool cuttable = place.fill == Vec2{1, 1} || (place.spot.Upright() && place.spot.right.x > 0);
    const Drawing& drawing = place.steady && cuttable
                                 ? _drawings.Exact(motif, place.spot, seen)
                                 : _drawings.Rough(motif, place.spot.Size(), place.usual);
    if (!Near(drawing.right, place.spot.right) || !Near(drawing.down, place.spot.down))
    {
        Vec2 size = drawing.Size();
        return Add(place, &drawing, {{0, 1, 0, size.x}}, {{0, 1, 0, size.y}});
    }
    SDL_Rect whole = drawing.Whole(), part = drawing.part;
    auto stretch = [](float from, float length, float all) -> Stretch {
        return {from / all, (from + length) / all, from, from + length};
    };
    place.spot = {{box.x, box.y}, {float(whole.w), 0}, {0, float(whole.h)}};
    Add(place, &drawing, {stretch(part.x, part.w, whole.w)}, {stretch(part.y, part.h, whole.h)});
}

// A side in three parts, in pixels of the drawing. The outer ones keep their length as long as there is room.
// The inner one is stretched from the middle of its first pixel to that of its last, so nothing of the outer
// ones is mixed into it.
static std::vector<Stretch> Slice(float length, float drawn, float first, float last)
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

void Painter::PaintSliced(const std::shared_ptr<const Motif>& motif, Vec2 size, Edges slices,
                          const Place& place)
{
    SDL_FRect box = place.spot.Box();
    SDL_Rect seen = SeenOf(box, place.clip);
    if (SDL_RectEmpty(&seen))
        return;
    Vec2 sides = WholePixels(size * place.scale), usual = WholePixels(size * _toScreen.x.x);
    const Drawing& drawing = place.steady ? _drawings.Exact(motif, {{}, {sides.x, 0}, {0, sides.y}},
                                                            {0, 0, int(sides.x), int(sides.y)})
                                          : _drawings.Rough(motif, sides, usual);
    Vec2 drawn = drawing.Size(), all = place.spot.Size(), unit{drawn.x / size.x, drawn.y / size.y};
    Add(place, &drawing,
        Slice(all.x * drawn.x / sides.x, drawn.x, slices.left * unit.x, slices.right * unit.x),
        Slice(all.y * drawn.y / sides.y, drawn.y, slices.top * unit.y, slices.bottom * unit.y));
}

// A stretch as far as it lies in that part of the side.
static Stretch Cut(const Stretch& stretch, float from, float to)
{
    float begin = std::max(stretch.from, from), end = std::min(stretch.to, to);
    float drawn = (stretch.drawnTo - stretch.drawnFrom) / (stretch.to - stretch.from);
    return {begin, end, stretch.drawnFrom + (begin - stretch.from) * drawn,
            stretch.drawnTo - (stretch.to - end) * drawn};
}

void Painter::Add(const Place& place, const Drawing* drawing, const std::vector<Stretch>& across,
                  const std::vector<Stretch>& down)
{
    bool onPixels = !place.creeps && place.spot.Upright();
    auto corner = [&](float x, float y) {
        Vec2 at = place.spot({x, y});
        return onPixels ? Vec2{std::round(at.x), std::round(at.y)} : at;
    };
    for (const Stretch& whole : down)
    {
        Stretch y = Cut(whole, 1 - place.fill.y, 1);
        for (const Stretch& each : across)
            if (Stretch x = Cut(each, 0, place.fill.x); x.from < x.to && y.from < y.to)
                _stamps.push_back(
                    {drawing,
                     {corner(x.from, y.from), corner(x.to, y.from), corner(x.to, y.to), corner(x.from, y.to)},
                     {x.drawnFrom, y.drawnFrom, x.drawnTo - x.drawnFrom, y.drawnTo - y.drawnFrom},
                     place.color,
                     place.clip});
    }
}

} // namespace engine
