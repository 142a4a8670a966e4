#pragma once

#include "drawing/RasterCache.h"
#include "engine/core/Rect.h"

namespace engine
{

// How to draw a sprite, a text or a plain area.
struct Look
{
    Spot spot;
    float scale = 1, usualScale = 1; // pixels per unit: now, and at its full size
    bool steady = true;              // keeps its size, so it is rasterized for exactly that
    bool creeps = false;             // moves less than a pixel per frame: drawn at subpixel positions
    bool stretches = true;           // to whole pixels, for sharp edges; false for text
    SDL_Rect clip{};
    Color color;
    Vec2 fill{1, 1}; // see Node::fill
};

// Compositor: collects what a frame shows, back to front, and redraws what has changed on the canvas.
class Compositor
{
public:
    explicit Compositor(Canvas& canvas) : _canvas(canvas), _drawings(canvas) {}

    void AddPlain(Look look);
    void Add(const std::shared_ptr<const Drawable>& motif, Look look);
    void AddSliced(const std::shared_ptr<const Drawable>& motif, Vec2 size, Edges slices, Look look);

    // Ends the frame: rasterizes what is missing, redraws the changed areas of the canvas, and returns them.
    std::vector<SDL_Rect> Finish();
    bool PrerenderStep(float unit) { return _drawings.PrerenderStep(unit); }
    void Forget() { _shown.clear(); } // the canvas has lost its content: redraw all

private:
    struct Stretch;

    void Put(const Look& look, const Drawing* drawing, const std::vector<Stretch>& across,
             const std::vector<Stretch>& down);

    Canvas& _canvas;
    RasterCache _drawings;
    std::vector<Stamp> _stamps, _shown; // of this frame and of the last one
};

} // namespace engine
