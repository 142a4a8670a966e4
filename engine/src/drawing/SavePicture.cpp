/*
 * Draws the scene into a picture of a chosen size and writes it as PNG. SavePicture with a scale
 * computes the size from the device, then passes the result of TakePicture to the overload that
 * writes the file; both throw std::runtime_error on failure.
 */
#include "drawing/Painter.h"
#include "drawing/PixelCanvas.h"
#include "engine/core/Scene.h"
#include "engine/host/Device.h"
#include "engine/host/Picture.h"
#include <cmath>
#include <stdexcept>

namespace engine
{

Picture TakePicture(int width, int height)
{
    Scene::Root().LayOutNow(); // within a frame, something may have changed since the last one
    Picture picture{width, height, std::vector<uint32_t>(size_t(width) * size_t(height))};
    PixelCanvas canvas;
    // The row length counts bytes, four per pixel: 4000 for a width of 1000.
    canvas.Use(picture.pixels.data(), width, height, width * int(sizeof(uint32_t)));
    Painter(canvas, Painter::Picture::Single).Draw({0, 0, width, height});
    return picture;
}

void SavePicture(const std::string& file, const Picture& picture)
{
    cairo_status_t status = cairo_surface_write_to_png(SurfaceOf(picture).get(), file.c_str());
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("no picture " + file + ": " + cairo_status_to_string(status));
}

void SavePicture(const std::string& file, float scale)
{
    constexpr float Longest = 16'384; // pixels of a side
    Vec2 size = ThisDevice().pixels * scale;
    // NaN fails these comparisons as well, so lround gets only values from 1 to 16384.
    if (!(size.x >= 1 && size.y >= 1 && size.x <= Longest && size.y <= Longest))
        throw std::runtime_error("no picture " + file + ": its sides must have 1 to 16384 pixels");
    SavePicture(file, TakePicture(int(std::lround(size.x)), int(std::lround(size.y))));
}

} // namespace engine
