#pragma once

#include "drawing/Bitmap.h"
#include "drawing/Spot.h"
#include "engine/core/Color.h"
#include <array>
#include <vector>

namespace engine
{

// A bitmap in the form in which a canvas keeps it.
class Print
{
public:
    virtual ~Print() = default;
};

// A motif, drawn for one size.
struct Drawing
{
    Vec2 right, down; // the sides for which it was drawn, as in Spot
    SDL_Rect part{};  // what was drawn of the box around them, in pixels
    std::unique_ptr<Print> print{};
    long lastFrame = 0;

    Vec2 Size() const { return {Length(right), Length(down)}; }
    SDL_Rect Whole() const; // all of the box
};

// A piece of a drawing as it comes onto the screen.
struct Stamp
{
    const Drawing* drawing = nullptr; // none: it is plain
    std::array<Vec2, 4> corners;      // on the screen, from the upper left clockwise
    SDL_FRect piece{};                // of the drawing, in pixels of its box
    Color color;
    SDL_Rect clip{};

    bool IsWhole() const; // shows all that was drawn
};

// What the picture is put together on: pixels in memory, or a graphics card.
class Canvas
{
public:
    virtual ~Canvas() = default;
    virtual void Clear(Color color) = 0;
    virtual std::unique_ptr<Print> Keep(Bitmap bitmap) = 0;
    virtual void Put(const std::vector<Stamp>& stamps) = 0; // the first lies lowest
};

} // namespace engine
