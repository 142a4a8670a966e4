#include "drawing/Painter.h"

#include "drawing/Effect.h"
#include "drawing/Sprite.h"
#include "drawing/TextLayout.h"
#include "engine/host/Device.h"
#include <algorithm>
#include <cmath>

namespace engine
{

static constexpr int SteadyFrames = 10; // with the same size, before a node is rasterized for exactly that

// Returns the clip areas in pixels, each within the one around it. Rotated ones become bounding boxes.
static std::vector<SDL_Rect> ClipsOnScreen(const DrawList& sights, const Transform& toScreen,
                                           const SDL_Rect& screen)
{
    std::vector<SDL_Rect> clips;
    for (const DrawList::Clip& clip : sights.clips)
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

std::vector<SDL_Rect> Painter::Draw(const SDL_Rect& screen, Color around)
{
    constexpr float Endless = 1 << 15; // pixels
    _collage.AddPlain({.spot = {{}, {Endless, 0}, {0, Endless}},
                       .clip = {0, 0, int(Endless), int(Endless)},
                       .color = around});
    DrawList sights = CollectVisibleNodes();
    float unit = screen.w / ThisDevice().Canvas().x;
    _toScreen = {{unit, 0}, {0, -unit}, {screen.x + screen.w / 2.f, screen.y + screen.h / 2.f}};
    _clips = ClipsOnScreen(sights, _toScreen, screen);
    _posesBefore = std::exchange(_poses, {});
    for (const Sight& sight : sights.nodes)
    {
        Look look = LookOf(sight);
        PaintSprite(sight, look);
        PaintText(sight, look);
        PaintFlakes(sight, look);
    }
    return _collage.Finish();
}

static Spot SpotOf(const Transform& toScreen, Rect area)
{
    Vec2 size = area.Size();
    return {toScreen({area.min.x, area.max.y}), toScreen.x * size.x, toScreen.y * -size.y};
}

// A node that appears neither scaled nor rotated is expected to stay so, and counts as steady at once.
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
    return pose;
}

Look Painter::LookOf(const Sight& sight)
{
    Pose pose = _poses[sight.node] = PoseOf(sight);
    bool single = _kind == Picture::Single;
    return {.spot = pose.spot,
            .scale = Length(_toScreen.x) * Length(sight.toWorld.x),
            .usualScale = Length(_toScreen.x),
            .steady = single || pose.steadyFrames >= SteadyFrames,
            .creeps = !single && pose.creeps,
            .clip = sight.clip < 0 ? _clips.back() : _clips[sight.clip],
            .color = {1, 1, 1, sight.alpha}};
}

static Rect FittedInto(Rect area, Vec2 shape)
{
    Vec2 room = area.Size();
    Vec2 size = shape * std::min(room.x / shape.x, room.y / shape.y);
    return {area.Centre() - size / 2, area.Centre() + size / 2};
}

// The fraction `part` (0 to 1) of an area, from its lower left.
static Rect PartOf(Rect area, Vec2 part)
{
    Vec2 size = area.Size();
    return {area.min, area.min + Vec2{size.x * part.x, size.y * part.y}};
}

void Painter::PaintSprite(const Sight& sight, Look look)
{
    const Node& node = *sight.node;
    look.color = {node.color.r, node.color.g, node.color.b, node.color.a * sight.alpha};
    look.fill = node.fill;
    if (node.sprite.empty() || look.color.a <= 0)
        return;
    if (node.sprite == "white")
        return _collage.AddPlain(look);
    std::shared_ptr<const Sprite> sprite = Sprite::At(node.sprite);
    if (!sprite)
        return;
    if (node.keepsShape)
        look.spot = SpotOf(_toScreen * sight.toWorld, FittedInto(sight.area, sprite->Size()));
    if (node.slices == Edges{})
        return _collage.Add(sprite, look);
    look.spot = SpotOf(_toScreen * sight.toWorld, PartOf(sight.area, node.fill));
    look.fill = {1, 1};
    _collage.AddSliced(sprite, sprite->Size(), node.slices, look);
}

// In a mirrored branch, the text itself is not mirrored, only its alignment.
void Painter::PaintText(const Sight& sight, Look look)
{
    const Node& node = *sight.node;
    look.color.a *= node.font.color.a; // fades outline and shadow, too
    if (node.text.empty() || look.color.a <= 0)
        return;
    Font font = node.font;
    font.color.a = 1;
    if (sight.toWorld.Size() < 0)
        font.align.x = 1 - font.align.x;
    Vec2 room = sight.area.Size();
    std::shared_ptr<const TextLayout> letters = TextLayout::Of(node.text, font, room);
    Vec2 free = room - letters->Size(), align = font.align;
    Transform toScreen = _toScreen * sight.toWorld;
    if (sight.toWorld.Size() < 0)
        toScreen = toScreen * Transform{{-1, 0}, {0, 1}, {2 * sight.area.Centre().x, 0}};
    Vec2 corner = sight.area.min + Vec2{free.x * align.x, free.y * align.y};
    Edges more = letters->Margins();
    Rect area{corner - Vec2{more.left, more.bottom}, corner + letters->Size() + Vec2{more.right, more.top}};
    look.spot = SpotOf(toScreen, area);
    look.stretches = false;
    _collage.Add(letters, look);
}

void Painter::PaintFlakes(const Sight& sight, Look look)
{
    for (const Particle& flake : ParticlesOf(*sight.node))
    {
        std::shared_ptr<const Sprite> sprite = Sprite::At(flake.sprite);
        if (!sprite)
            continue;
        float angle = flake.rotation * 3.14159265f / 180, cosine = std::cos(angle), sine = std::sin(angle);
        Transform turned{Vec2{cosine, sine} * flake.scale, Vec2{-sine, cosine} * flake.scale, flake.at};
        Look own = look;
        own.spot = SpotOf(_toScreen * sight.toWorld * turned, {flake.size / -2, flake.size / 2});
        own.scale *= flake.scale;
        own.usualScale *= flake.largest;
        own.steady = _kind == Picture::Single;
        own.creeps = true;
        own.color = flake.color;
        own.color.a *= sight.alpha;
        _collage.Add(sprite, own);
    }
}

} // namespace engine
