#include "drawing/Painter.h"
#include "drawing/PixelCanvas.h"
#include "engine/host/Device.h"
#include "engine/host/Picture.h"
#include <cmath>
#include <stdexcept>

namespace engine
{

void SavePicture(const std::string& file, float scale)
{
    constexpr float Longest = 16'384; // pixels of a side
    Vec2 size = ThisDevice().pixels * scale;
    if (!(size.x >= 1 && size.y >= 1 && size.x <= Longest && size.y <= Longest))
        throw std::runtime_error("no picture " + file + ": its sides must have 1 to 16384 pixels");
    Bitmap picture(int(std::lround(size.x)), int(std::lround(size.y)));
    PixelCanvas canvas;
    canvas.Use(picture.Row(0), picture.width, picture.height, picture.width * int(sizeof(uint32_t)));
    Painter(canvas, Painter::Picture::Single).Draw({0, 0, picture.width, picture.height});
    cairo_status_t status = cairo_surface_write_to_png(picture.surface.get(), file.c_str());
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("no picture " + file + ": " + cairo_status_to_string(status));
}

} // namespace engine
