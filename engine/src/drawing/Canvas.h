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
    SDL_Rect Box() const; // all pixels of the screen that it may touch

    friend bool operator==(const Stamp& a, const Stamp& b)
    {
        return a.drawing == b.drawing && a.corners == b.corners && SDL_FRectEquals(&a.piece, &b.piece) &&
               a.color == b.color && SDL_RectEquals(&a.clip, &b.clip);
    }
};

// What the picture is put together on: pixels in memory, or a graphics card.
class Canvas
{
public:
    virtual ~Canvas() = default;
    virtual std::unique_ptr<Print> Keep(Bitmap bitmap) = 0;

    // The first stamp lies lowest. Outside the `changed` areas, the picture is the one that was put last.
    virtual void Put(const std::vector<Stamp>& stamps, const std::vector<SDL_Rect>& changed) = 0;
};

} // namespace engine
