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
    Vec2 size = ThisDevice().pixels * scale;
    Bitmap picture(int(std::lround(size.x)), int(std::lround(size.y)));
    PixelCanvas canvas;
    canvas.Use(picture.Row(0), picture.width, picture.height, picture.width * int(sizeof(uint32_t)));
    canvas.Clear({0, 0, 0});
    Painter(canvas, Painter::Picture::Single).Draw({0, 0, picture.width, picture.height});
    cairo_status_t status = cairo_surface_write_to_png(picture.surface.get(), file.c_str());
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("no picture " + file + ": " + cairo_status_to_string(status));
}

} // namespace engine
