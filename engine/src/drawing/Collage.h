#pragma once

#include "drawing/Drawings.h"
#include "engine/core/Rect.h"

namespace engine
{

// Where and how something is to be shown.
struct Look
{
    Spot spot;
    float scale = 1, usualScale = 1; // pixels for a unit: now, and once it has grown up
    bool steady = true;              // its size stays, so it is worth being drawn for just that
    bool creeps = false;             // by less than a pixel in a frame: it would jerk from one to the next
    bool stretches = true;           // to whole pixels, so that its edges are sharp; letters would suffer
    SDL_Rect clip{};
    Color color;
    Vec2 fill{1, 1}; // as in Node
};

// A picture that is put together from drawings. The first lies lowest.
class Collage
{
public:
    explicit Collage(Canvas& canvas) : _canvas(canvas), _drawings(canvas) {}

    void AddPlain(Look look);
    void Add(const std::shared_ptr<const Motif>& motif, Look look);
    void AddSliced(const std::shared_ptr<const Motif>& motif, Vec2 size, Edges slices, Look look);

    // Draws what is new, and puts what has changed onto the canvas: the areas that it returns.
    std::vector<SDL_Rect> Finish();
    bool DrawAhead(float unit) { return _drawings.DrawAhead(unit); }
    void Forget() { _shown.clear(); } // what the canvas shows: all will be put anew

private:
    struct Stretch;

    void Put(const Look& look, const Drawing* drawing, const std::vector<Stretch>& across,
             const std::vector<Stretch>& down);

    Canvas& _canvas;
    Drawings _drawings;
    std::vector<Stamp> _stamps, _shown; // of this picture, and of the last one
};

} // namespace engine
