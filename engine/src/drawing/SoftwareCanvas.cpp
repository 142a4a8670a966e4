#include "drawing/SoftwareCanvas.h"

#include <algorithm>
#include <cmath>
#include <thread>

namespace engine
{

namespace
{

struct PixelPrint : Print
{
    Bitmap bitmap;
    bool opaque;

    explicit PixelPrint(Bitmap kept) : bitmap(std::move(kept)), opaque(bitmap.Opaque()) {}
};

} // namespace

void SoftwareCanvas::Use(void* pixels, int width, int height, int pitch)
{
    _pixels = static_cast<unsigned char*>(pixels);
    _all = {0, 0, width, height};
    _pitch = pitch;
}

std::unique_ptr<Print> SoftwareCanvas::Keep(Bitmap bitmap)
{
    return std::make_unique<PixelPrint>(std::move(bitmap));
}

static Bitmap Tinted(const Bitmap& bitmap, Color color)
{
    Bitmap tinted(bitmap.width, bitmap.height);
    const uint32_t parts[3] = {uint32_t(color.b * 255 + 0.5f), uint32_t(color.g * 255 + 0.5f),
                               uint32_t(color.r * 255 + 0.5f)};
    uint32_t* to = tinted.Row(0);
    for (const uint32_t* from = bitmap.Row(0); from != bitmap.Row(bitmap.height); ++from, ++to)
    {
        *to = *from & 0xFF000000;
        for (int i = 0; i < 3; ++i)
            *to |= ((*from >> 8 * i & 255) * parts[i] + 127) / 255 << 8 * i;
    }
    return tinted;
}

static void Outline(cairo_t* context, const Stamp& stamp)
{
    cairo_new_path(context);
    for (Vec2 corner : stamp.corners)
        cairo_line_to(context, corner.x, corner.y);
}

// Maps pixels of the drawing's bounding box to the screen.
static cairo_matrix_t MatrixOf(const Stamp& stamp)
{
    const SDL_FRect& piece = stamp.piece;
    Vec2 x = (stamp.corners[1] - stamp.corners[0]) / piece.w,
         y = (stamp.corners[3] - stamp.corners[0]) / piece.h;
    Vec2 at = stamp.corners[0] - x * piece.x - y * piece.y;
    return {x.x, x.y, y.x, y.y, at.x, at.y};
}

static bool MovesOnly(const cairo_matrix_t& matrix)
{
    return matrix.xx == 1 && matrix.yy == 1 && matrix.xy == 0 && matrix.yx == 0 &&
           matrix.x0 == std::floor(matrix.x0) && matrix.y0 == std::floor(matrix.y0);
}

static const PixelPrint& PrintOf(const Stamp& stamp)
{
    return static_cast<const PixelPrint&>(*stamp.drawing->print);
}

// Opaque and aligned to whole pixels, so nothing below it shows through.
static bool IsSolid(const Stamp& stamp)
{
    return stamp.drawing && PrintOf(stamp).opaque && stamp.color.a >= 1 && MovesOnly(MatrixOf(stamp));
}

static void PutPiece(cairo_t* context, const Stamp& stamp, const Bitmap& bitmap)
{
    const SDL_Rect& part = stamp.drawing->part;
    if (!stamp.IsWhole())
    {
        cairo_set_antialias(context, CAIRO_ANTIALIAS_NONE); // no seams between adjacent pieces
        Outline(context, stamp);
        cairo_clip(context);
    }
    cairo_matrix_t matrix = MatrixOf(stamp);
    cairo_transform(context, &matrix);
    cairo_set_source_surface(context, bitmap.surface.get(), part.x, part.y);
    cairo_pattern_set_filter(cairo_get_source(context),
                             MovesOnly(matrix) ? CAIRO_FILTER_NEAREST : CAIRO_FILTER_BILINEAR);
    if (!IsSolid(stamp))
        return cairo_paint_with_alpha(context, stamp.color.a);
    cairo_set_operator(context, CAIRO_OPERATOR_SOURCE); // opaque, so it is copied without blending
    cairo_rectangle(context, part.x, part.y, part.w, part.h);
    cairo_fill(context);
}

static void PutPlain(cairo_t* context, const Stamp& stamp)
{
    Outline(context, stamp);
    cairo_set_source_rgba(context, stamp.color.r, stamp.color.g, stamp.color.b, stamp.color.a);
    cairo_fill(context);
}

static bool Hides(const Stamp& stamp, const SDL_Rect& area)
{
    if (!IsSolid(stamp))
        return false;
    auto [left, top] = stamp.corners[0];
    auto [right, bottom] = stamp.corners[2];
    SDL_Rect box{int(left), int(top), int(right - left), int(bottom - top)}, seen;
    return SDL_IntersectRect(&box, &stamp.clip, &seen) && SDL_IntersectRect(&seen, &area, &seen) &&
           SDL_RectEquals(&seen, &area);
}

// Returns tinted copies of the bitmaps that these areas show, by the index of their stamp. Stamps without a
// tint have an empty one.
static std::vector<Bitmap> TintedCopies(const std::vector<Stamp>& stamps, const std::vector<SDL_Rect>& areas)
{
    std::vector<Bitmap> tinted(stamps.size());
    for (size_t i = 0; i < stamps.size(); ++i)
    {
        const SDL_Rect box = stamps[i].Box();
        const Color color{stamps[i].color.r, stamps[i].color.g, stamps[i].color.b};
        auto shows = [&](const SDL_Rect& area) { return SDL_HasIntersection(&box, &area); };
        if (stamps[i].drawing && !(color == Color{}) && std::ranges::any_of(areas, shows))
            tinted[i] = Tinted(PrintOf(stamps[i]).bitmap, color);
    }
    return tinted;
}

// Uses a surface of its own, as threads can't share one.
void SoftwareCanvas::PutBand(const SDL_Rect& band, const std::vector<Stamp>& stamps,
                             const std::vector<Bitmap>& tinted)
{
    const Surface surface(
        cairo_image_surface_create_for_data(_pixels, CAIRO_FORMAT_RGB24, _all.w, _all.h, _pitch));
    const Context context(cairo_create(surface.get()));
    auto hides = [&](const Stamp& stamp) { return Hides(stamp, band); };
    auto lowest = std::find_if(stamps.rbegin(), stamps.rend(), hides).base();
    for (auto stamp = lowest == stamps.begin() ? lowest : lowest - 1; stamp != stamps.end(); ++stamp)
    {
        SDL_Rect box = stamp->Box(), seen;
        if (!SDL_IntersectRect(&box, &band, &seen))
            continue;
        cairo_save(context.get());
        cairo_rectangle(context.get(), seen.x, seen.y, seen.w, seen.h);
        cairo_clip(context.get());
        const Bitmap& copy = tinted[size_t(stamp - stamps.begin())];
        if (stamp->drawing)
            PutPiece(context.get(), *stamp, copy.surface ? copy : PrintOf(*stamp).bitmap);
        else
            PutPlain(context.get(), *stamp);
        cairo_restore(context.get());
    }
}

void SoftwareCanvas::Put(const std::vector<Stamp>& stamps, const std::vector<SDL_Rect>& changed)
{
    const std::vector<Bitmap> tinted = TintedCopies(stamps, changed);
    for (const SDL_Rect& area : changed)
        if (SDL_Rect seen; SDL_IntersectRect(&area, &_all, &seen))
        {
            const int bands = seen.w * seen.h > 4'000'000 ? 4 : 1; // threads only pay off on 4K screens
            auto put = [&](int i) {
                const int from = seen.h * i / bands, to = seen.h * (i + 1) / bands;
                PutBand({seen.x, seen.y + from, seen.w, to - from}, stamps, tinted);
            };
            std::vector<std::jthread> helpers;
            for (int i = 1; i < bands; ++i)
                helpers.emplace_back(put, i);
            put(0);
        }
}

} // namespace engine
