/*
 * Composites draw commands with cairo into a pixel buffer that the caller provides through
 * SetBuffer before the first Draw. Draw prepares tinted copies of the bitmaps, then splits each
 * changed area into bands, and DrawBand paints the commands in order within its band. Large areas
 * get several threads, which share the buffer, the commands and the copies but never write the
 * same pixel. Rasters must carry images from this class's CreateImage, since ImageOf casts them
 * without a check.
 */
#include "drawing/SoftwareCanvas.h"

#include <algorithm>
#include <cmath>
#include <thread>

namespace engine
{

namespace
{

struct MemoryImage : RasterImage
{
    Bitmap bitmap;
    bool opaque;

    // Asks the member and not `kept`, which is empty after the move; this relies on `bitmap` being
    // declared before `opaque`.
    explicit MemoryImage(Bitmap kept) : bitmap(std::move(kept)), opaque(bitmap.Opaque()) {}
};

} // namespace

void SoftwareCanvas::SetBuffer(void* pixels, int width, int height, int pitch)
{
    _pixels = static_cast<unsigned char*>(pixels);
    _all = {0, 0, width, height};
    _pitch = pitch;
}

std::unique_ptr<RasterImage> SoftwareCanvas::CreateImage(Bitmap bitmap)
{
    return std::make_unique<MemoryImage>(std::move(bitmap));
}

// Multiplies the colour channels by the tint and keeps alpha. Channels of the tint must lie within
// 0 to 1: then premultiplied values can only shrink and don't exceed their alpha.
static Bitmap Tinted(const Bitmap& bitmap, Color color)
{
    Bitmap tinted(bitmap.width, bitmap.height);
    const uint32_t parts[3] = {uint32_t(color.b * 255 + 0.5f), uint32_t(color.g * 255 + 0.5f),
                               uint32_t(color.r * 255 + 0.5f)};
    uint32_t* to = tinted.Row(0);
    // Runs over all rows as one block, which needs rows without padding; Row(height) is the end of
    // the last one.
    for (const uint32_t* from = bitmap.Row(0); from != bitmap.Row(bitmap.height); ++from, ++to)
    {
        *to = *from & 0xFF000000;
        // From blue in the lowest byte up to red, rounded to the nearest: 200 with a tint of 0.5
        // (128) gives (25600 + 127) / 255 = 100.
        for (int i = 0; i < 3; ++i)
            *to |= ((*from >> 8 * i & 255) * parts[i] + 127) / 255 << 8 * i;
    }
    return tinted;
}

static void AddQuadPath(cairo_t* context, const DrawCommand& command)
{
    cairo_new_path(context);
    // The first cairo_line_to of an empty path acts as a move, and filling or clipping closes the
    // outline.
    for (Vec2 corner : command.corners)
        cairo_line_to(context, corner.x, corner.y);
}

// Maps pixels of the raster's bounding box to the screen.
static cairo_matrix_t MatrixOf(const DrawCommand& command)
{
    const SDL_FRect& source = command.source;
    Vec2 x = (command.corners[1] - command.corners[0]) / source.w,
         y = (command.corners[3] - command.corners[0]) / source.h;
    // Goes back from the first corner to where pixel (0, 0) of the bounding box would lie. With
    // source.x = 10 and a scale of 2, a corner at x = 100 gives 80, and pixel 10 lands on 80 + 10
    // * 2 = 100 again.
    Vec2 at = command.corners[0] - x * source.x - y * source.y;
    return {x.x, x.y, y.x, y.y, at.x, at.y};
}

// Exact comparisons on purpose: the slightest scaling or a fraction of a pixel needs blending
// between pixels.
static bool MovesOnly(const cairo_matrix_t& matrix)
{
    return matrix.xx == 1 && matrix.yy == 1 && matrix.xy == 0 && matrix.yx == 0 &&
           matrix.x0 == std::floor(matrix.x0) && matrix.y0 == std::floor(matrix.y0);
}

static const MemoryImage& ImageOf(const DrawCommand& command)
{
    return static_cast<const MemoryImage&>(*command.raster->image);
}

// Opaque and aligned to whole pixels, so nothing below it shows through.
static bool IsSolid(const DrawCommand& command)
{
    return command.raster && ImageOf(command).opaque && command.color.a >= 1 && MovesOnly(MatrixOf(command));
}

static void DrawRaster(cairo_t* context, const DrawCommand& command, const Bitmap& bitmap)
{
    const SDL_Rect& part = command.raster->part;
    if (!command.IsWhole())
    {
        cairo_set_antialias(context, CAIRO_ANTIALIAS_NONE); // no seams between adjacent pieces
        // The corners are screen pixels, so this path has to be built before the transformation
        // below.
        AddQuadPath(context, command);
        cairo_clip(context);
    }
    cairo_matrix_t matrix = MatrixOf(command);
    cairo_transform(context, &matrix);
    // The bitmap holds only `part` of the bounding box, hence the offset to its place in there.
    cairo_set_source_surface(context, bitmap.surface.get(), part.x, part.y);
    cairo_pattern_set_filter(cairo_get_source(context),
                             MovesOnly(matrix) ? CAIRO_FILTER_NEAREST : CAIRO_FILTER_BILINEAR);
    if (!IsSolid(command))
        return cairo_paint_with_alpha(context, command.color.a);
    cairo_set_operator(context, CAIRO_OPERATOR_SOURCE); // opaque, so it is copied without blending
    // A bounded rectangle, because painting with this operator would also erase what lies around
    // the bitmap within the clip.
    cairo_rectangle(context, part.x, part.y, part.w, part.h);
    cairo_fill(context);
}

static void DrawPlain(cairo_t* context, const DrawCommand& command)
{
    AddQuadPath(context, command);
    cairo_set_source_rgba(context, command.color.r, command.color.g, command.color.b, command.color.a);
    cairo_fill(context);
}

// Whether this command alone covers the whole area, so that everything before it can be skipped
// there. Two opposite corners suffice for the box, since a solid command is neither turned nor
// mirrored.
static bool Hides(const DrawCommand& command, const SDL_Rect& area)
{
    if (!IsSolid(command))
        return false;
    auto [left, top] = command.corners[0];
    auto [right, bottom] = command.corners[2];
    SDL_Rect box{int(left), int(top), int(right - left), int(bottom - top)}, seen;
    return SDL_IntersectRect(&box, &command.clip, &seen) && SDL_IntersectRect(&seen, &area, &seen) &&
           SDL_RectEquals(&seen, &area);
}

// Returns tinted copies of the bitmaps that these areas show, by the index of their command. Commands
// without a tint have an empty one.
static std::vector<Bitmap> TintedCopies(const std::vector<DrawCommand>& commands,
                                        const std::vector<SDL_Rect>& areas)
{
    std::vector<Bitmap> tinted(commands.size());
    for (size_t i = 0; i < commands.size(); ++i)
    {
        const SDL_Rect box = commands[i].Box();
        // Leaves alpha at its default, so a command that is merely translucent needs no copy.
        const Color color{commands[i].color.r, commands[i].color.g, commands[i].color.b};
        auto shows = [&](const SDL_Rect& area) { return SDL_HasIntersection(&box, &area); };
        if (commands[i].raster && !(color == Color{}) && std::ranges::any_of(areas, shows))
            tinted[i] = Tinted(ImageOf(commands[i]).bitmap, color);
    }
    return tinted;
}

// Uses a surface of its own, as threads can't share one.
void SoftwareCanvas::DrawBand(const SDL_Rect& band, const std::vector<DrawCommand>& commands,
                              const std::vector<Bitmap>& tinted)
{
    const Surface surface(
        cairo_image_surface_create_for_data(_pixels, CAIRO_FORMAT_RGB24, _all.w, _all.h, _pitch));
    const Context context(cairo_create(surface.get()));
    auto hides = [&](const DrawCommand& command) { return Hides(command, band); };
    // Searches from the top down. base() points one past the command that was found: if index 3
    // hides the band, it is index 4, and the loop starts at 4 - 1 = 3. If none does, it is begin()
    // and everything is drawn.
    auto lowest = std::find_if(commands.rbegin(), commands.rend(), hides).base();
    for (auto command = lowest == commands.begin() ? lowest : lowest - 1; command != commands.end();
         ++command)
    {
        SDL_Rect box = command->Box(), seen;
        if (!SDL_IntersectRect(&box, &band, &seen))
            continue;
        cairo_save(context.get());
        // Confines the drawing to this band, which keeps the threads apart. The restore at the end
        // undoes this clip along with the command's matrix, operator and antialiasing.
        cairo_rectangle(context.get(), seen.x, seen.y, seen.w, seen.h);
        cairo_clip(context.get());
        const Bitmap& copy = tinted[size_t(command - commands.begin())];
        if (command->raster)
            DrawRaster(context.get(), *command, copy.surface ? copy : ImageOf(*command).bitmap);
        else
            DrawPlain(context.get(), *command);
        cairo_restore(context.get());
    }
}

void SoftwareCanvas::Draw(const std::vector<DrawCommand>& commands, const std::vector<SDL_Rect>& changed)
{
    // Made before any thread starts, so that the bands can share the copies and only read them.
    const std::vector<Bitmap> tinted = TintedCopies(commands, changed);
    for (const SDL_Rect& area : changed)
        if (SDL_Rect seen; SDL_IntersectRect(&area, &_all, &seen))
        {
            const int bands = seen.w * seen.h > 1'000'000 ? 4 : 1; // threads only pay off for large areas
            auto draw = [&](int i) {
                // Each band starts where the one before ends, whatever the rounding: a height of
                // 1081 gives 0, 270, 540, 810 and 1081.
                const int from = seen.h * i / bands, to = seen.h * (i + 1) / bands;
                DrawBand({seen.x, seen.y + from, seen.w, to - from}, commands, tinted);
            };
            // These threads join when the block ends, so an area is complete before the next one
            // starts and before Draw returns. What they capture by reference is declared earlier
            // and outlives them.
            std::vector<std::jthread> helpers;
            for (int i = 1; i < bands; ++i)
                helpers.emplace_back(draw, i);
            draw(0);
        }
}

} // namespace engine
