/*
 * Creates images that cairo brushes draw on and whose pixels can also be read directly. Row treats
 * them as one array, which works because a row of 4-byte pixels has no padding in cairo.
 */
#include "drawing/Bitmap.h"

#include <algorithm>

namespace engine
{

Bitmap::Bitmap(int width, int height)
    : width(width), height(height), surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height))
{
    cairo_surface_mark_dirty(surface.get()); // tells cairo that pixels change without it
}

Bitmap::Bitmap(int width, int height, const Brush& brush) : Bitmap(width, height)
{
    Paint(brush, 0, height);
}

void Bitmap::Paint(const Brush& brush, int fromRow, int toRow)
{
    // Each call has its own surface and context on the shared pixels, so threads can paint at the
    // same time if their rows don't overlap.
    Surface rows(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(Row(fromRow)),
                                                     CAIRO_FORMAT_ARGB32, width, toRow - fromRow,
                                                     width * int(sizeof(uint32_t))));
    Context context(cairo_create(rows.get()));
    // The brush keeps using the coordinates of the whole bitmap: with `fromRow` 100, what it draws
    // at y 100 lands in the first row of the strip.
    cairo_translate(context.get(), 0, -fromRow);
    brush(context.get());
    cairo_surface_flush(rows.get());
}

uint32_t* Bitmap::Row(int y) const
{
    return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get())) + size_t(y) * width;
}

bool Bitmap::Opaque() const
{
    // Row(height) is the end of the last row and is not read.
    return std::all_of(Row(0), Row(height), [](uint32_t pixel) { return pixel >> 24 == 255; });
}

Surface SurfaceOf(const Picture& picture)
{
    // Cairo takes only mutable pixels. RGB24 ignores the top byte, so the picture counts as opaque
    // whatever that holds.
    auto* pixels = reinterpret_cast<unsigned char*>(const_cast<uint32_t*>(picture.pixels.data()));
    return Surface(cairo_image_surface_create_for_data(
        pixels, CAIRO_FORMAT_RGB24, picture.width, picture.height, picture.width * int(sizeof(uint32_t))));
}

} // namespace engine
