#include "drawing/Bitmap.h"

#include <algorithm>

namespace engine
{

Bitmap::Bitmap(int width, int height, const Brush& brush)
    : width(width), height(height), surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height))
{
    brush(Context(cairo_create(surface.get())).get());
    cairo_surface_flush(surface.get());
}

uint32_t* Bitmap::Row(int y) const
{
    return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get())) + size_t(y) * width;
}

bool Bitmap::Opaque() const
{
    return std::all_of(Row(0), Row(height), [](uint32_t pixel) { return pixel >> 24 == 255; });
}

} // namespace engine
