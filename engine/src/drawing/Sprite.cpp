#include "drawing/Sprite.h"

#include "assets/Lookup.h"
#include "drawing/Bitmap.h"
#include "drawing/Owned.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include <cmath>
#include <librsvg/rsvg.h>
#include <stdexcept>
#include <unordered_map>

namespace engine
{

using Svg = Owned<RsvgHandle, g_object_unref>;

static Svg Parse(const std::string& text)
{
    GError* error = nullptr;
    Svg svg(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error));
    if (svg)
        return svg;
    std::string what = error->message;
    g_error_free(error);
    throw std::runtime_error(what.substr(0, what.find_last_not_of('\n') + 1));
}

static Vec2 SizeOf(RsvgHandle* svg)
{
    double width = 0, height = 0;
    if (rsvg_handle_get_intrinsic_size_in_pixels(svg, &width, &height) && width > 0 && height > 0)
        return {float(width), float(height)};
    throw std::runtime_error("it has no width and height");
}

Sprite::Sprite(const std::string& path, std::string svg)
    : _path(path), _svg(std::move(svg)), _size(engine::SizeOf(Parse(_svg).get()))
{
}

std::shared_ptr<const Sprite> Sprite::At(const std::string& path)
{
    using Sprites = std::unordered_map<std::string, std::shared_ptr<const Sprite>>;
    static Sprites byPath, byFile; // several paths may lead to one file
    if (auto known = byPath.find(path); known != byPath.end())
        return known->second;
    std::shared_ptr<const Sprite>& sprite = byPath[path];
    std::string file = FileOf(WithEnding(path, ".png"));
    if (auto known = byFile.find(file); known != byFile.end())
        return sprite = known->second;
    std::string text = Files::Read(file).value_or("");
    try
    {
        if (text.empty())
            throw std::runtime_error("there is none");
        sprite = byFile[file] = std::make_shared<Sprite>(path, std::move(text));
    }
    catch (const std::exception& error)
    {
        Log::Error("Sprite '" + path + "' can't be shown: " + error.what());
    }
    return sprite;
}

// librsvg can't turn a filter: it draws nothing, or ends the program. So that is drawn upright, and its picture
// turned.
static Brush TurnedAsPicture(Brush draw, Vec2 pixels)
{
    return [draw = std::move(draw), pixels](cairo_t* context) {
        cairo_matrix_t matrix;
        cairo_get_matrix(context, &matrix);
        if (matrix.xx > 0 && matrix.yy > 0 && matrix.xy == 0 && matrix.yx == 0)
            return draw(context);
        Bitmap upright(int(std::ceil(pixels.x)), int(std::ceil(pixels.y)), draw);
        cairo_set_source_surface(context, upright.surface.get(), 0, 0);
        cairo_paint(context);
    };
}

// A parsed SVG belongs to one thread, and parsing is quick beside drawing.
Brush Sprite::BrushFor(Vec2 pixels) const
{
    Brush draw = [this, pixels](cairo_t* context) {
        cairo_scale(context, pixels.x / _size.x, pixels.y / _size.y);
        RsvgRectangle whole{0, 0, _size.x, _size.y};
        GError* error = nullptr;
        if (rsvg_handle_render_document(Parse(_svg).get(), context, &whole, &error))
            return;
        Log::Error("Sprite '" + _path + "' can't be drawn: " + error->message);
        g_error_free(error);
    };
    return _svg.find("<filter") == std::string::npos ? draw : TurnedAsPicture(draw, pixels);
}

Vec2 Assets::SizeOf(const std::string& sprite)
{
    std::shared_ptr<const Sprite> found = Sprite::At(sprite);
    return found ? found->Size() : Vec2{};
}

} // namespace engine
