/*
 * Draws stamps with cairo, one after the other, straight into pixels that the caller provides. Use
 * must come before Clear and Put, as it creates the context that both draw with. Keep only wraps a
 * bitmap, together with whether it is opaque, which PutPiece later needs to choose between copying
 * and blending.
 */
#include "drawing/PixelCanvas.h"

#include <cmath>

namespace engine
{

namespace
{

struct PixelPrint : Print
{
    Bitmap bitmap;
    bool opaque;

    // The members are set in the order of their declaration, so bitmap must stay before opaque,
    // which reads it.
    explicit PixelPrint(Bitmap kept) : bitmap(std::move(kept)), opaque(bitmap.Opaque()) {}
};

} // namespace

void PixelCanvas::Use(void* pixels, int width, int height, int pitch)
{
    // Cairo neither copies nor frees these pixels, so they must stay valid until the next call of
    // Use or the end of this canvas.
    _surface.reset(cairo_image_surface_create_for_data(static_cast<unsigned char*>(pixels),
                                                       CAIRO_FORMAT_RGB24, width, height, pitch));
    _context.reset(cairo_create(_surface.get()));
}

void PixelCanvas::Clear(Color color)
{
    cairo_set_source_rgb(_context.get(), color.r, color.g, color.b);
    cairo_paint(_context.get());
}

std::unique_ptr<Print> PixelCanvas::Keep(Bitmap bitmap)
{
    return std::make_unique<PixelPrint>(std::move(bitmap));
}

static Bitmap Tinted(const Bitmap& bitmap, Color color)
{
    Bitmap tinted(bitmap.width, bitmap.height);
    // Blue comes first, as it is in the lowest byte. The parts must be from 0 to 1, or a product
    // would spill into the next byte.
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

// From the pixels of a drawing's box to the screen.
static cairo_matrix_t MatrixOf(const Stamp& stamp)
{
    const SDL_FRect& piece = stamp.piece;
    Vec2 x = (stamp.corners[1] - stamp.corners[0]) / piece.w,
         y = (stamp.corners[3] - stamp.corners[0]) / piece.h;
    // Where the drawing's 0, 0 would land. If a piece starts at 10 and its 20 pixels are drawn
    // from 100 to 140, x is 2 and at is 80, which puts pixel 10 at 100.
    Vec2 at = stamp.corners[0] - x * piece.x - y * piece.y;
    return {x.x, x.y, y.x, y.y, at.x, at.y};
}

static bool MovesOnly(const cairo_matrix_t& matrix)
{
    // Then each pixel of the bitmap covers exactly one on the screen, and nothing needs to be
    // interpolated.
    return matrix.xx == 1 && matrix.yy == 1 && matrix.xy == 0 && matrix.yx == 0 &&
           matrix.x0 == std::floor(matrix.x0) && matrix.y0 == std::floor(matrix.y0);
}

static void PutPiece(cairo_t* context, const Stamp& stamp)
{
    const auto& print = static_cast<const PixelPrint&>(*stamp.drawing->print);
    const SDL_Rect& part = stamp.drawing->part;
    if (!stamp.IsWhole())
    {
        cairo_set_antialias(context, CAIRO_ANTIALIAS_NONE); // no seams between pieces side by side
        // The corners are in screen pixels, so this must happen before the transform below.
        Outline(context, stamp);
        cairo_clip(context);
    }
    const Color& color = stamp.color;
    // Leaves out the alpha, which is applied while painting, so a picture that only fades needs no
    // tinted copy.
    bool tinted = !(Color{color.r, color.g, color.b} == Color{});
    Bitmap copy = tinted ? Tinted(print.bitmap, color) : Bitmap();
    cairo_matrix_t matrix = MatrixOf(stamp);
    bool exact = MovesOnly(matrix);
    cairo_transform(context, &matrix);
    cairo_set_source_surface(context, (tinted ? copy : print.bitmap).surface.get(), part.x, part.y);
    cairo_pattern_set_filter(cairo_get_source(context), exact ? CAIRO_FILTER_NEAREST : CAIRO_FILTER_BILINEAR);
    if (!exact || !print.opaque || color.a < 1)
        return cairo_paint_with_alpha(context, color.a);
    cairo_set_operator(context, CAIRO_OPERATOR_SOURCE); // hides what is below without mixing
    cairo_rectangle(context, part.x, part.y, part.w, part.h);
    cairo_fill(context);
}

void PixelCanvas::Put(const std::vector<Stamp>& stamps)
{
    cairo_t* context = _context.get();
    for (const Stamp& stamp : stamps)
    {
        cairo_save(context);
        cairo_rectangle(context, stamp.clip.x, stamp.clip.y, stamp.clip.w, stamp.clip.h);
        cairo_clip(context);
        if (stamp.drawing)
            PutPiece(context, stamp);
        else
        {
            Outline(context, stamp);
            cairo_set_source_rgba(context, stamp.color.r, stamp.color.g, stamp.color.b, stamp.color.a);
            cairo_fill(context);
        }
        // Undoes the clip as well as the transform, operator and antialiasing that PutPiece has
        // set, which would otherwise affect the next stamp.
        cairo_restore(context);
    }
    // Cairo may hold back drawing until then, and the pixels are read without it.
    cairo_surface_flush(_surface.get());
}

} // namespace engine
