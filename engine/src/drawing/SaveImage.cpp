/*
 * Draws the scene into a picture in memory and writes it to disk as JPEG or PNG. The overload with
 * a scale derives the pixel size from the device, checks it, lets TakeScreenshot draw and hands
 * the result to the other overload, which picks the format by the file name. Failures to save are
 * thrown as std::runtime_error with the file's name.
 */
#include "drawing/Painter.h"
#include "drawing/SoftwareCanvas.h"
#include "engine/host/Device.h"
#include "engine/host/Picture.h"
#include "engine/tree/Scene.h"
#include <cmath>
#include <gdk-pixbuf/gdk-pixbuf.h>
#include <stdexcept>

namespace engine
{

Picture TakeScreenshot(int width, int height)
{
    Scene::Root().LayOutNow(); // nodes may have changed since the last frame's layout
    Picture picture{width, height, std::vector<uint32_t>(size_t(width) * size_t(height))};
    SoftwareCanvas canvas;
    // The canvas draws straight into the picture's vector, so that must keep its size until Draw
    // has returned.
    canvas.SetBuffer(picture.pixels.data(), width, height, width * int(sizeof(uint32_t)));
    Painter(canvas, Painter::Mode::Screenshot).Draw({0, 0, width, height});
    return picture;
}

static void SaveJpeg(const std::string& file, const Picture& picture, int quality)
{
    std::vector<unsigned char> bytes;
    bytes.reserve(picture.pixels.size() * 3);
    // Unpacks each 0xXXRRGGBB into the byte order R, G, B and drops the top byte: 0x00102030
    // becomes 10, 20, 30 (hex).
    for (uint32_t pixel : picture.pixels)
        for (int shift : {16, 8, 0})
            bytes.push_back(static_cast<unsigned char>(pixel >> shift));
    // The pixbuf only refers to `bytes` and frees nothing, so the vector must outlive it; declared
    // earlier, it is destroyed later.
    Owned<GdkPixbuf, g_object_unref> image(gdk_pixbuf_new_from_data(bytes.data(), GDK_COLORSPACE_RGB, false,
                                                                    8, picture.width, picture.height,
                                                                    picture.width * 3, nullptr, nullptr));
    GError* failed = nullptr;
    if (gdk_pixbuf_save(image.get(), file.c_str(), "jpeg", &failed, "quality",
                        std::to_string(quality).c_str(), nullptr))
        return;
    Owned<GError, g_error_free> error(failed);
    throw std::runtime_error("can't save " + file + ": " + error->message);
}

void SaveImage(const std::string& file, const Picture& picture, int jpegQuality)
{
    if (file.ends_with(".jpg"))
        return SaveJpeg(file, picture, jpegQuality);
    cairo_status_t status = cairo_surface_write_to_png(SurfaceOf(picture).get(), file.c_str());
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("can't save " + file + ": " + cairo_status_to_string(status));
}

void SaveImage(const std::string& file, float scale)
{
    constexpr float Longest = 16'384; // pixels per side
    Vec2 size = ThisDevice().pixels * scale;
    // Written as a negated condition so that NaN is refused too, and done before the conversion to
    // int.
    if (!(size.x >= 1 && size.y >= 1 && size.x <= Longest && size.y <= Longest))
        throw std::runtime_error("can't save " + file + ": its sides must have 1 to 16384 pixels");
    SaveImage(file, TakeScreenshot(int(std::lround(size.x)), int(std::lround(size.y))));
}

} // namespace engine
