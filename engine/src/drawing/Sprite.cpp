/*
 * Loads sprites from PNG and SVG files or takes them from pictures in memory, and makes brushes
 * that draw them at a given pixel size. Sprite::At looks in a cache by path, then in one by
 * resolved file, and loads only if both fail. A failed load is logged and stays in the path cache
 * as null, so it isn't tried again until Forget or ForgetLocations removes it. SVGs are kept as
 * text and parsed for each drawing, while other sprites keep a cairo surface.
 */
#include "drawing/Sprite.h"

#include "assets/Lookup.h"
#include "drawing/Bitmap.h"
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "engine/host/Log.h"
#include <cmath>
#include <librsvg/rsvg.h>
#include <stdexcept>
#include <unordered_map>

namespace engine
{

using Svg = Owned<RsvgHandle, g_object_unref>;
using GlibError = Owned<GError, g_error_free>;

static Svg Parse(const std::string& text)
{
    GError* failed = nullptr;
    Svg svg(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &failed));
    if (svg)
        return svg;
    const std::string what = GlibError(failed)->message;
    // Cuts trailing newlines, so the message fits on a log line: "bad\n" has its last other
    // character at 2 and keeps 3. If nothing else is in it, npos + 1 wraps to 0 and the text is
    // empty.
    throw std::runtime_error(what.substr(0, what.find_last_not_of('\n') + 1));
}

static Vec2 SizeOf(RsvgHandle* svg)
{
    double width = 0, height = 0;
    if (rsvg_handle_get_intrinsic_size_in_pixels(svg, &width, &height) && width > 0 && height > 0)
        return {float(width), float(height)};
    throw std::runtime_error("it has no width and height");
}

// Parses the text once to measure it, so a broken SVG or one without a size throws here and not
// when it is first drawn.
Sprite::Sprite(const std::string& path, std::string svg)
    : _path(path), _svg(std::move(svg)), _size(engine::SizeOf(Parse(_svg).get()))
{
}

Sprite::Sprite(Surface image)
    : _image(std::move(image)), _size{float(cairo_image_surface_get_width(_image.get())),
                                      float(cairo_image_surface_get_height(_image.get()))}
{
    // cairo reports an unreadable PNG through the status of the surface and not with a null
    // pointer.
    if (const cairo_status_t status = cairo_surface_status(_image.get()))
        throw std::runtime_error(cairo_status_to_string(status));
}

Sprite::Sprite(Picture picture) : Sprite(SurfaceOf(picture))
{
    // Pixels in here also mark the sprite as one made from memory, which ForgetLocations has to
    // spare.
    _picture = std::move(picture); // its pixels stay where they are
}

using Sprites = std::unordered_map<std::string, std::shared_ptr<const Sprite>>;
static Sprites byPath, byFile; // caches; several paths may lead to one file

static std::string FileOf(const std::string& path)
{
    return ResolveAsset(WithDefaultExtension(path, ".png"));
}

// Both caches must drop it, or At would find the old sprite again by its file. Whoever still holds
// the sprite keeps it alive.
void Sprite::Forget(const std::string& path)
{
    byPath.erase(path);
    byFile.erase(FileOf(path));
}

// For when paths may resolve to other files: drops failures and sprites from files, but keeps
// added pictures, which couldn't be loaded again. Entries by file stay, so a path that still leads
// to the same file costs no new load.
void Sprite::ForgetLocations()
{
    std::erase_if(byPath,
                  [](const auto& each) { return !each.second || each.second->_picture.pixels.empty(); });
}

std::string Assets::AddSprite(Picture picture)
{
    static int count = 0;
    // The counter makes each path unique. The sprite is found by path alone, as it has no file.
    std::string path = "picture " + std::to_string(++count);
    byPath[path] = std::make_shared<Sprite>(std::move(picture));
    return path;
}

static std::shared_ptr<const Sprite> Load(const std::string& path, const std::string& file)
{
    if (file.empty())
        throw std::runtime_error("there is none");
    if (file.ends_with(".png"))
        return std::make_shared<Sprite>(Surface(cairo_image_surface_create_from_png(file.c_str())));
    // Anything but PNG is taken for SVG. A file that can't be read becomes an empty text, which
    // Parse rejects with an exception.
    return std::make_shared<Sprite>(path, Files::Read(file).value_or(""));
}

std::shared_ptr<const Sprite> Sprite::At(const std::string& path)
{
    if (auto known = byPath.find(path); known != byPath.end())
        return known->second;
    // Creates the entry as null, which is what remains after a failure. The reference stays valid
    // during later insertions, since unordered_map doesn't move its elements.
    std::shared_ptr<const Sprite>& sprite = byPath[path];
    const std::string file = FileOf(path);
    if (auto known = byFile.find(file); known != byFile.end())
        return sprite = known->second;
    try
    {
        // Load runs before the entry in byFile is created, so an exception leaves none behind.
        sprite = byFile[file] = Load(path, file);
    }
    catch (const std::exception& error)
    {
        Log::Error("Sprite '" + path + "' can't be shown: " + error.what());
    }
    return sprite;
}

// librsvg can't rotate filters: it draws nothing, or aborts the program. So an SVG with filters is
// rasterized upright, and the bitmap is rotated.
static Brush RotatedAsBitmap(Brush draw, Vec2 pixels)
{
    return [draw = std::move(draw), pixels](cairo_t* context) {
        cairo_matrix_t matrix;
        cairo_get_matrix(context, &matrix);
        // Neither turned nor mirrored: the SVG can be drawn directly and stays sharp.
        if (matrix.xx > 0 && matrix.yy > 0 && matrix.xy == 0 && matrix.yx == 0)
            return draw(context);
        // Rounded up so that no edge is cut off: 40.2 by 20 pixels need a bitmap of 41 by 20. The
        // context's own matrix then rotates it.
        Bitmap upright(int(std::ceil(pixels.x)), int(std::ceil(pixels.y)), draw);
        cairo_set_source_surface(context, upright.surface.get(), 0, 0);
        cairo_paint(context);
    };
}

// Each call wraps the pixels in a surface of its own, as threads can't share one.
static Brush Stretched(cairo_surface_t* image, Vec2 pixels)
{
    return [image, pixels](cairo_t* context) {
        const int width = cairo_image_surface_get_width(image),
                  height = cairo_image_surface_get_height(image);
        const Surface own(cairo_image_surface_create_for_data(cairo_image_surface_get_data(image),
                                                              cairo_image_surface_get_format(image), width,
                                                              height, cairo_image_surface_get_stride(image)));
        // From here on the units are image pixels: a 16 pixel wide image shown at 64 is scaled by
        // 4, and the rectangle below spans its 16.
        cairo_scale(context, pixels.x / float(width), pixels.y / float(height));
        cairo_set_source_surface(context, own.get(), 0, 0);
        cairo_pattern_set_extend(cairo_get_source(context), CAIRO_EXTEND_PAD); // no transparent edges
        cairo_rectangle(context, 0, 0, width, height);
        cairo_fill(context);
    };
}

// Parses the SVG in each call: its handle can't be shared between threads, and rendering takes much longer.
Brush Sprite::BrushFor(Vec2 pixels) const
{
    // Without SVG text it is a bitmap sprite. Either brush only points to data of this sprite,
    // which must therefore outlive it.
    if (_svg.empty())
        return Stretched(_image.get(), pixels);
    Brush draw = [this, pixels](cairo_t* context) {
        cairo_scale(context, pixels.x / _size.x, pixels.y / _size.y);
        // In units of the SVG, as the scaling is already in the context: 24 units at 96 pixels are
        // drawn with a factor of 4.
        RsvgRectangle whole{0, 0, _size.x, _size.y};
        GError* failed = nullptr;
        if (!rsvg_handle_render_document(Parse(_svg).get(), context, &whole, &failed))
            Log::Error("Sprite '" + _path + "' can't be drawn: " + GlibError(failed)->message);
    };
    // A plain text search, so a mention in an SVG comment counts too; that only costs the detour
    // over a bitmap when rotated.
    return _svg.find("<filter") == std::string::npos ? draw : RotatedAsBitmap(draw, pixels);
}

Vec2 Assets::SizeOf(const std::string& sprite)
{
    std::shared_ptr<const Sprite> found = Sprite::At(sprite);
    // A sprite that couldn't be loaded has the default size instead of raising an error; At has
    // logged it.
    return found ? found->Size() : Vec2{};
}

} // namespace engine
