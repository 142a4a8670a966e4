#pragma once

#include "drawing/Drawable.h"
#include "engine/host/Picture.h"

namespace engine
{

// An image in memory: 0xAARRGGBB pixels with premultiplied alpha.
struct Bitmap
{
    int width = 0, height = 0;
    Surface surface;

    Bitmap() = default;
    Bitmap(int width, int height); // transparent
    Bitmap(int width, int height, const Brush& brush);

    // Draws only the rows from `fromRow` up to `toRow`, so that several threads can share the work.
    void Paint(const Brush& brush, int fromRow, int toRow);

    uint32_t* Row(int y) const; // 0 is the top row; rows are contiguous
    bool Opaque() const;
};

Surface SurfaceOf(const Picture& picture); // for reading only; valid as long as the picture

} // namespace engine
