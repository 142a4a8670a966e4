#pragma once

#include "drawing/Motif.h"
#include "engine/host/Picture.h"

namespace engine
{

// Pixels of 0xAARRGGBB, their colours multiplied by alpha.
struct Bitmap
{
    int width = 0, height = 0;
    Surface surface;

    Bitmap() = default;
    Bitmap(int width, int height); // clear
    Bitmap(int width, int height, const Brush& brush);

    void Paint(const Brush& brush, int fromRow, int toRow); // only there; several threads may share the work

    uint32_t* Row(int y) const; // from the top; the next one follows at once
    bool Opaque() const;
};

Surface SurfaceOf(const Picture& picture); // to read its pixels, as long as it lives

} // namespace engine
