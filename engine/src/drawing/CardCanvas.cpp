/*
 * Keeps bitmaps as textures and draws stamps of them through an SDL renderer. Small bitmaps share
 * pages, so that stamps in a row can go to the card in one call; large ones get a texture of their
 * own. Prints own their page together and the canvas only observes it, so a page disappears with
 * its last print. Put collects stamps in their order and flushes the batch whenever the texture or
 * the clip changes.
 */
#include "drawing/CardCanvas.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace engine
{

static constexpr int PageSize = 1024, LargestGuest = 500;

struct CardCanvas::Page
{
    Texture texture;
    Shelves shelves;
};

// A bitmap's room on a page. `place` is set only on shared pages and includes the border, while
// `area` leaves it out.
struct CardCanvas::CardPrint : Print
{
    std::shared_ptr<Page> page;
    SDL_Rect area; // on the page
    std::optional<Shelves::Place> place{};

    CardPrint(std::shared_ptr<Page> page, SDL_Rect area, std::optional<Shelves::Place> place)
        : page(std::move(page)), area(area), place(place)
    {
    }
    ~CardPrint() override
    {
        // The members are destroyed after this body, so the page still exists here even if this
        // was its last print.
        if (place)
            page->shelves.GiveBack(*place);
    }
};

// The colours of bitmaps are multiplied by their alpha already.
static SDL_BlendMode Blending()
{
    // The source is added as it is, and only what lies below is scaled by 1 - alpha. Ordinary
    // blending would multiply by alpha a second time and darken soft edges.
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                      SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                      SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

std::shared_ptr<CardCanvas::Page> CardCanvas::NewPage(int width, int height)
{
    Texture texture(
        SDL_CreateTexture(&_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height));
    if (!texture)
        throw std::runtime_error(std::string("no room on the graphics card: ") + SDL_GetError());
    // Linear scaling also reads adjacent pixels, so prints that touched on a page would bleed into
    // each other.
    SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
    SDL_SetTextureBlendMode(texture.get(), Blending());
    return std::make_shared<Page>(std::move(texture), Shelves(width, height));
}

// On a page with others there is a border of one empty pixel between them.
std::unique_ptr<Print> CardCanvas::Keep(Bitmap bitmap)
{
    constexpr int PixelBytes = sizeof(uint32_t);
    // With its border, a guest takes at most 502 pixels each way, so it fits on an empty page, and
    // two fit side by side.
    if (std::max(bitmap.width, bitmap.height) > LargestGuest)
    {
        std::shared_ptr<Page> own = NewPage(bitmap.width, bitmap.height);
        SDL_UpdateTexture(own->texture.get(), nullptr, bitmap.Row(0), bitmap.width * PixelBytes);
        return std::make_unique<CardPrint>(own, SDL_Rect{0, 0, bitmap.width, bitmap.height}, std::nullopt);
    }
    // Drawn at 1, 1 on a transparent bitmap, which leaves an empty pixel on each side.
    Bitmap bordered(bitmap.width + 2, bitmap.height + 2, [&](cairo_t* context) {
        cairo_set_source_surface(context, bitmap.surface.get(), 1, 1);
        cairo_paint(context);
    });
    auto put = [&](const std::shared_ptr<Page>& page) -> std::unique_ptr<Print> {
        auto place = page->shelves.Take(bordered.width, bordered.height);
        if (!place)
            return nullptr;
        SDL_Rect all{place->x, place->y, bordered.width, bordered.height};
        // Uploads the border as well, which overwrites whatever an earlier guest left there.
        SDL_UpdateTexture(page->texture.get(), &all, bordered.Row(0), bordered.width * PixelBytes);
        return std::make_unique<CardPrint>(page, SDL_Rect{all.x + 1, all.y + 1, bitmap.width, bitmap.height},
                                           place);
    };
    // Drops pages whose prints are all gone, so the loop tries only those still in use.
    std::erase_if(_pages, [](const auto& page) { return page.expired(); });
    for (const auto& page : _pages)
        if (auto print = put(page.lock()))
            return print;
    // `fresh` has to live until `put` has made the print: the entry in `_pages` alone doesn't keep
    // the page.
    std::shared_ptr<Page> fresh = NewPage(PageSize, PageSize);
    _pages.push_back(fresh);
    return put(fresh);
}

namespace
{

// Triangles that go to the card together.
struct Batch
{
    SDL_Renderer& renderer;
    // nullptr while the batch holds plain colors.
    SDL_Texture* texture = nullptr;
    SDL_Rect clip{};
    std::vector<SDL_Vertex> vertices{};
    std::vector<int> indices{};

    void Add(const Stamp& stamp, const SDL_Rect& area);
    void Flush();
};

} // namespace

static SDL_Color ToBytes(Color color)
{
    auto byte = [](float part) { return Uint8(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    // Multiplies by alpha, as Blending expects: red at half alpha becomes 128, 0, 0, 128.
    return {byte(color.r * color.a), byte(color.g * color.a), byte(color.b * color.a), byte(color.a)};
}

// `area` is where its drawing lies in the texture.
void Batch::Add(const Stamp& stamp, const SDL_Rect& area)
{
    SDL_FRect piece{};
    if (texture)
    {
        int width = 0, height = 0;
        SDL_QueryTexture(texture, nullptr, nullptr, &width, &height);
        const SDL_Rect& part = stamp.drawing->part;
        // Goes from pixels of the drawing's box to texture coordinates from 0 to 1. With the part
        // at x 10 and its area at 100, a piece at 15 starts at pixel 105, which is 105 / 1024 on a
        // shared page.
        piece = {(stamp.piece.x - part.x + area.x) / width, (stamp.piece.y - part.y + area.y) / height,
                 stamp.piece.w / width, stamp.piece.h / height};
    }
    SDL_Color color = ToBytes(stamp.color);
    int first = int(vertices.size());
    for (int i = 0; i < 4; ++i)
    {
        // The corners run clockwise from the upper left: 1 and 2 are on the right, 2 and 3 below.
        bool right = i == 1 || i == 2, below = i >= 2;
        vertices.push_back({{stamp.corners[i].x, stamp.corners[i].y},
                            color,
                            {piece.x + (right ? piece.w : 0), piece.y + (below ? piece.h : 0)}});
    }
    // Two triangles that share the diagonal from 0 to 2. `first` shifts them to this stamp's
    // vertices in the batch.
    for (int corner : {0, 1, 2, 0, 2, 3})
        indices.push_back(first + corner);
}

static bool OnWholePixels(const Stamp& stamp)
{
    return std::all_of(stamp.corners.begin(), stamp.corners.end(), [](Vec2 corner) {
        return corner.x == std::floor(corner.x) && corner.y == std::floor(corner.y);
    });
}

// With the empty border around a print, which softens the edges of what is turned.
static Stamp WithBorder(Stamp stamp)
{
    SDL_FRect& piece = stamp.piece;
    auto& [upperLeft, upperRight, lowerRight, lowerLeft] = stamp.corners;
    // The steps on the screen for one pixel of the piece, along its turned sides. A piece 50 wide
    // that is shown 100 wide gives an `x` of length 2.
    Vec2 x = (upperRight - upperLeft) / piece.w, y = (lowerLeft - upperLeft) / piece.h;
    upperLeft += y * -1 - x;
    upperRight += x - y;
    lowerRight += x + y;
    lowerLeft += y - x;
    // Grows by the same one pixel per side as the corners, so the picture itself neither moves nor
    // changes its size.
    piece = {piece.x - 1, piece.y - 1, piece.w + 2, piece.h + 2};
    return stamp;
}

void Batch::Flush()
{
    // Also the case for the first stamp in Put, when nothing has been collected yet.
    if (vertices.empty())
        return;
    SDL_RenderSetClipRect(&renderer, &clip);
    SDL_RenderGeometry(&renderer, texture, vertices.data(), int(vertices.size()), indices.data(),
                       int(indices.size()));
    vertices.clear();
    indices.clear();
}

void CardCanvas::Clear(Color color)
{
    SDL_Color bytes = ToBytes(color);
    SDL_SetRenderDrawColor(&_renderer, bytes.r, bytes.g, bytes.b, bytes.a);
    SDL_RenderClear(&_renderer);
}

void CardCanvas::Put(const std::vector<Stamp>& stamps)
{
    // Applies to plain colors only; textures bring the mode that NewPage has set.
    SDL_SetRenderDrawBlendMode(&_renderer, Blending());
    Batch batch{_renderer};
    for (const Stamp& stamp : stamps)
    {
        // The cast requires that the print was made by Keep of a CardCanvas.
        const auto* print =
            stamp.drawing ? static_cast<const CardPrint*>(stamp.drawing->print.get()) : nullptr;
        SDL_Texture* texture = print ? print->page->texture.get() : nullptr;
        if (texture != batch.texture || !SDL_RectEquals(&stamp.clip, &batch.clip))
        {
            // Must come before the assignments, since Flush draws with the texture and clip that
            // the collected stamps were added for.
            batch.Flush();
            batch.texture = texture;
            batch.clip = stamp.clip;
        }
        if (!print)
        {
            batch.Add(stamp, {});
            continue;
        }
        // Only prints on shared pages have a border. A stamp of just a piece has more of the
        // picture next to it, not empty pixels, and one on whole pixels has sharp edges anyway.
        bool soft = print->place && stamp.IsWhole() && !OnWholePixels(stamp);
        batch.Add(soft ? WithBorder(stamp) : stamp, print->area);
    }
    // The last batch has no change after it that would flush it.
    batch.Flush();
    SDL_RenderSetClipRect(&_renderer, nullptr);
}

} // namespace engine
