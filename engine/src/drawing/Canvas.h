#pragma once

#include "drawing/Bitmap.h"
#include "drawing/Quad.h"
#include "engine/values/Color.h"
#include <array>
#include <vector>

namespace engine
{

// A bitmap as the canvas stores it: in memory or in a texture.
class RasterImage
{
public:
    virtual ~RasterImage() = default;
};

// A Drawable that was rasterized for one size and rotation.
struct Raster
{
    Vec2 right, down; // sides that it was rasterized for, as in Quad
    SDL_Rect part{};  // rasterized part of its bounding box, in pixels
    std::unique_ptr<RasterImage> image{};
    long lastFrame = 0; // in which it was used
    SDL_Rect seen{};    // the part that the nodes of that frame show together

    Vec2 Size() const { return {Length(right), Length(down)}; }
    SDL_Rect Whole() const; // its whole bounding box, from 0, 0
};

// Draws a part of a raster, or a plain color, on a quad of the screen.
struct DrawCommand
{
    const Raster* raster = nullptr; // nullptr: plain `color`
    std::array<Vec2, 4> corners;    // screen pixels, clockwise from the upper left
    SDL_FRect source{};             // source rectangle, in pixels of the raster's bounding box
    Color color;
    SDL_Rect clip{};

    bool IsWhole() const; // whether it shows all that was rasterized
    SDL_Rect Box() const; // clipped bounding box on the screen, antialiased edges included

    friend bool operator==(const DrawCommand& a, const DrawCommand& b)
    {
        return a.raster == b.raster && a.corners == b.corners && SDL_FRectEquals(&a.source, &b.source) &&
               a.color == b.color && SDL_RectEquals(&a.clip, &b.clip);
    }
};

// A render target: in memory (SoftwareCanvas) or on the GPU (GpuCanvas).
class Canvas
{
public:
    virtual ~Canvas() = default;
    virtual std::unique_ptr<RasterImage> CreateImage(Bitmap bitmap) = 0;

    // Executes the commands, back to front. Outside of the `changed` areas, the result is the same as last
    // time.
    virtual void Draw(const std::vector<DrawCommand>& commands, const std::vector<SDL_Rect>& changed) = 0;
};

} // namespace engine
