/*
 * Turns the visible nodes into quads in pixels with a style, and passes them to the compositor
 * from back to front. Draw first sets the transform, the clip areas and the poses of the last
 * frame, which the methods for the single items rely on. For each item, StyleOf compares the
 * node's pose with the one before, and the Paint methods then adapt their own copy of that style.
 */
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
static std::vector<SDL_Rect> ClipsOnScreen(const DrawList& drawList, const Transform& toScreen,
                                           const SDL_Rect& screen)
{
    std::vector<SDL_Rect> clips;
    for (const DrawList::Clip& clip : drawList.clips)
    {
        Transform toPixels = toScreen * clip.toWorld;
        Vec2 size = clip.area.Size();
        SDL_FRect box = Quad{toPixels(clip.area.min), toPixels.x * size.x, toPixels.y * size.y}.Box();
        // Rounds the edges rather than the size, so that areas side by side share an edge: from
        // 10.4 to 20.6 becomes 10 to 21.
        int left = int(std::round(box.x)), top = int(std::round(box.y));
        SDL_Rect own{left, top, int(std::round(box.x + box.w)) - left, int(std::round(box.y + box.h)) - top};
        SDL_Rect both{};
        // Looks up the outer area among the results so far, so an outer clip must precede the ones
        // within it in the list.
        SDL_IntersectRect(&own, clip.outer < 0 ? &screen : &clips[clip.outer], &both);
        clips.push_back(both);
    }
    clips.push_back(screen);
    return clips;
}

std::vector<SDL_Rect> Painter::Draw(const SDL_Rect& screen, Color around)
{
    constexpr float Endless = 1 << 15; // pixels
    // Comes first, so that everything else is drawn over it.
    _compositor.AddPlain({.quad = {{}, {Endless, 0}, {0, Endless}},
                          .clip = {0, 0, int(Endless), int(Endless)},
                          .color = around});
    DrawList drawList = CollectVisibleNodes();
    float unit = screen.w / ThisDevice().CanvasSize().x;
    // The world's origin is in the middle of the screen, with y up, hence the minus. If 1080
    // pixels show a canvas 360 wide, unit is 3, and the point 10, 20 lies 30 pixels right of the
    // middle and 60 above it.
    _toScreen = {{unit, 0}, {0, -unit}, {screen.x + screen.w / 2.f, screen.y + screen.h / 2.f}};
    _clips = ClipsOnScreen(drawList, _toScreen, screen);
    // Starts with an empty map, so a node that isn't drawn in a frame is forgotten and counts as
    // new when it returns.
    _posesBefore = std::exchange(_poses, {});
    for (const DrawItem& item : drawList.items)
    {
        DrawStyle style = StyleOf(item);
        PaintSprite(item, style);
        PaintText(item, style);
        PaintParticles(item, style);
    }
    return _compositor.Finish();
}

static Quad QuadOf(const Transform& toScreen, Rect area)
{
    Vec2 size = area.Size();
    // The upper left corner has the largest y in the area, as y is up there but down in the quad.
    return {toScreen({area.min.x, area.max.y}), toScreen.x * size.x, toScreen.y * -size.y};
}

// A node that appears neither scaled nor rotated is expected to stay so, and counts as steady at once.
Painter::Pose Painter::PoseOf(const DrawItem& item)
{
    Pose pose{QuadOf(_toScreen * item.toWorld, item.area)};
    auto before = _posesBefore.find(item.node);
    if (before == _posesBefore.end())
    {
        Vec2 usual = item.area.Size() * _toScreen.x.x;
        pose.steadyFrames =
            Near(pose.quad.right, {usual.x, 0}) && Near(pose.quad.down, {0, usual.y}) ? SteadyFrames : 0;
    }
    else
    {
        const Pose& last = before->second;
        // Compares exactly, so even a tiny change starts the count again. A node that stops
        // growing has 0 in the last frame that changes it, and is steady ten frames later.
        bool same = last.quad.right == pose.quad.right && last.quad.down == pose.quad.down;
        pose.steadyFrames = same ? last.steadyFrames + 1 : 0;
        float moved = Length(pose.quad.corner - last.quad.corner);
        // Less than a pixel per frame, where steps of whole pixels would be seen as jerks. A node
        // at rest is excluded and can be aligned.
        pose.movesSlowly = moved > 0 && moved < 1;
    }
    return pose;
}

DrawStyle Painter::StyleOf(const DrawItem& item)
{
    // Also stores the pose, for the next frame to compare with.
    Pose pose = _poses[item.node] = PoseOf(item);
    bool isScreenshot = _mode == Mode::Screenshot;
    return {.quad = pose.quad,
            .scale = Length(_toScreen.x) * Length(item.toWorld.x),
            .usualScale = Length(_toScreen.x),
            .steady = isScreenshot || pose.steadyFrames >= SteadyFrames,
            .movesSlowly = !isScreenshot && pose.movesSlowly,
            .clip = item.clip < 0 ? _clips.back() : _clips[item.clip],
            .color = {1, 1, 1, item.alpha}};
}

static Rect FittedInto(Rect area, Vec2 shape)
{
    Vec2 room = area.Size();
    // The tighter side decides: a shape of 50 by 50 in an area of 200 by 100 is scaled by 2, not
    // 4, and centered.
    Vec2 size = shape * std::min(room.x / shape.x, room.y / shape.y);
    return {area.Center() - size / 2, area.Center() + size / 2};
}

// The fraction `part` (0 to 1) of an area, from its lower left.
static Rect PartOf(Rect area, Vec2 part)
{
    Vec2 size = area.Size();
    return {area.min, area.min + Vec2{size.x * part.x, size.y * part.y}};
}

void Painter::PaintSprite(const DrawItem& item, DrawStyle style)
{
    const Node& node = *item.node;
    style.color = {node.color.r, node.color.g, node.color.b, node.color.a * item.alpha};
    style.fill = node.fill;
    if (node.sprite.empty() || style.color.a <= 0)
        return;
    if (node.sprite == "white")
        return _compositor.AddPlain(style);
    std::shared_ptr<const Sprite> sprite = Sprite::At(node.sprite);
    if (!sprite)
        return;
    if (node.keepsAspectRatio)
        style.quad = QuadOf(_toScreen * item.toWorld, FittedInto(item.area, sprite->Size()));
    if (node.slices == Edges{})
        return _compositor.Add(sprite, style);
    // Here the fill shortens the quad instead of cutting the sprite, so the slices at the end stay
    // visible. The style's fill must then be 1, or it would be applied twice.
    style.quad = QuadOf(_toScreen * item.toWorld, PartOf(item.area, node.fill));
    style.fill = {1, 1};
    _compositor.AddSliced(sprite, sprite->Size(), node.slices, style);
}

// In a mirrored branch, the text itself is not mirrored, only its alignment.
void Painter::PaintText(const DrawItem& item, DrawStyle style)
{
    const Node& node = *item.node;
    style.color.a *= node.font.color.a; // fades outline and shadow, too
    if (node.text.empty() || style.color.a <= 0)
        return;
    Font font = node.font;
    // The alpha is already in the style. Without it, a fading text asks for its layout with the
    // same font in each frame.
    font.color.a = 1;
    if (item.toWorld.Determinant() < 0)
        font.align.x = 1 - font.align.x;
    Vec2 room = item.area.Size();
    std::shared_ptr<const TextLayout> layout = TextLayout::Of(node.text, font, room);
    Vec2 free = room - layout->Size(), align = font.align;
    Transform toScreen = _toScreen * item.toWorld;
    // Mirrors once more around the area's center, which cancels the branch's mirroring: with a
    // center of 20, x = 10 goes to 30. The flipped alignment above makes up for the side that this
    // swaps.
    if (item.toWorld.Determinant() < 0)
        toScreen = toScreen * Transform{{-1, 0}, {0, 1}, {2 * item.area.Center().x, 0}};
    // Aligns by the lines alone. The margins are added afterwards, so that an outline or shadow
    // doesn't shift the text.
    Vec2 corner = item.area.min + Vec2{free.x * align.x, free.y * align.y};
    Edges more = layout->Margins();
    Rect area{corner - Vec2{more.left, more.bottom}, corner + layout->Size() + Vec2{more.right, more.top}};
    style.quad = QuadOf(toScreen, area);
    style.stretches = false;
    _compositor.Add(layout, style);
}

void Painter::PaintParticles(const DrawItem& item, DrawStyle style)
{
    for (const Particle& particle : ParticlesOf(*item.node))
    {
        std::shared_ptr<const Sprite> sprite = Sprite::At(particle.sprite);
        if (!sprite)
            continue;
        Vec2 right = UnitVector(particle.rotation) * particle.scale;
        // The second axis is the first one turned by a right angle, so the particle is rotated and
        // scaled but not skewed.
        Transform toNode{right, {-right.y, right.x}, particle.at};
        DrawStyle own = style;
        own.quad = QuadOf(_toScreen * item.toWorld * toNode, {particle.size / -2, particle.size / 2});
        own.scale *= particle.scale;
        own.usualScale *= particle.maxScale;
        // Particles have no pose of their own, so the node's steadiness isn't passed on to them.
        own.steady = _mode == Mode::Screenshot;
        own.movesSlowly = true;
        own.color = particle.color;
        own.color.a *= item.alpha;
        _compositor.Add(sprite, own);
    }
}

} // namespace engine
