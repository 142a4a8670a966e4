#pragma once

#include "drawing/RasterCache.h"
#include "engine/values/Rect.h"

namespace engine
{

// How to draw a sprite, a text or a plain area.
struct DrawStyle
{
    Quad quad;
    float scale = 1, usualScale = 1; // pixels per unit: now, and at its full size
    bool steady = true;              // keeps its size, so it is rasterized for exactly that
    bool movesSlowly = false;        // moves less than a pixel per frame: drawn at subpixel positions
    bool stretches = true;           // to whole pixels, for sharp edges; false for text
    SDL_Rect clip{};
    Color color;
    Vec2 fill{1, 1}; // see Node::fill
};

// Collects the draw commands of a frame, from back to front, and redraws the areas of the canvas that have
// changed. The stages of drawing a frame:
//
//     CollectVisibleNodes    lists the visible nodes in draw order (DrawList)
//     Painter                finds the sprite, text and particles of each node, and their place on the screen
//     Compositor             turns them into draw commands, and compares these with those of the last frame
//     Canvas                 executes the commands, in memory or on the GPU
//
// The commands refer to sprites and texts in the RasterCache, which rasterizes and keeps them.
class Compositor
{
public:
    explicit Compositor(Canvas& canvas) : _canvas(canvas), _cache(canvas) {}

    void AddPlain(DrawStyle style);
    void Add(const std::shared_ptr<const Drawable>& drawable, DrawStyle style);
    void AddSliced(const std::shared_ptr<const Drawable>& drawable, Vec2 size, Edges slices, DrawStyle style);

    // Ends the frame: rasterizes what is missing, redraws the changed areas of the canvas, and returns them.
    std::vector<SDL_Rect> Finish();
    bool PrerenderStep(float unit) { return _cache.PrerenderStep(unit); }
    void RedrawAll() { _lastCommands.clear(); } // call it when the canvas has lost its content

private:
    struct Segment;

    void AddCommands(const DrawStyle& style, const Raster* raster, const std::vector<Segment>& across,
                     const std::vector<Segment>& down);

    Canvas& _canvas;
    RasterCache _cache;
    std::vector<DrawCommand> _commands, _lastCommands; // of this frame and of the last one
};

} // namespace engine
