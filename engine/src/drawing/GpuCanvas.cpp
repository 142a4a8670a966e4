#include "drawing/GpuCanvas.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

// Triangles that are drawn in one call, as they have the same texture and clip rectangle.
struct Batch
{
    SDL_Renderer& renderer;
    SDL_Texture* texture = nullptr;
    SDL_Rect clip{};
    std::vector<SDL_Vertex> vertices{};
    std::vector<int> indices{};

    void Add(const Stamp& stamp, const TextureImage* print);
    void Flush();
};

} // namespace

static SDL_Color ToBytes(Color color)
{
    auto byte = [](float part) { return Uint8(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    return {byte(color.r * color.a), byte(color.g * color.a), byte(color.b * color.a), byte(color.a)};
}

// The stamp's source rectangle in texture coordinates, from 0 to 1.
static SDL_FRect PieceOf(const Stamp& stamp, const TextureImage& print)
{
    int width = 0, height = 0;
    SDL_QueryTexture(print.page->texture.get(), nullptr, nullptr, &width, &height);
    const SDL_Rect& part = stamp.drawing->part;
    return {(stamp.piece.x - part.x + print.area.x) / width, (stamp.piece.y - part.y + print.area.y) / height,
            stamp.piece.w / width, stamp.piece.h / height};
}

void Batch::Add(const Stamp& stamp, const TextureImage* print)
{
    SDL_FRect piece = print ? PieceOf(stamp, *print) : SDL_FRect{};
    SDL_Color color = ToBytes(stamp.color);
    int first = int(vertices.size());
    for (int i = 0; i < 4; ++i)
    {
        bool right = i == 1 || i == 2, below = i >= 2;
        vertices.push_back({{stamp.corners[i].x, stamp.corners[i].y},
                            color,
                            {piece.x + (right ? piece.w : 0), piece.y + (below ? piece.h : 0)}});
    }
    for (int corner : {0, 1, 2, 0, 2, 3})
        indices.push_back(first + corner);
}

static bool OnWholePixels(const Stamp& stamp)
{
    return std::all_of(stamp.corners.begin(), stamp.corners.end(), [](Vec2 corner) {
        return corner.x == std::floor(corner.x) && corner.y == std::floor(corner.y);
    });
}

// Adds the transparent border around the texture area, which antialiases the edges of rotated stamps.
static Stamp WithBorder(Stamp stamp)
{
    SDL_FRect& piece = stamp.piece;
    auto& [upperLeft, upperRight, lowerRight, lowerLeft] = stamp.corners;
    Vec2 x = (upperRight - upperLeft) / piece.w, y = (lowerLeft - upperLeft) / piece.h;
    upperLeft += y * -1 - x;
    upperRight += x - y;
    lowerRight += x + y;
    lowerLeft += y - x;
    piece = {piece.x - 1, piece.y - 1, piece.w + 2, piece.h + 2};
    return stamp;
}

void Batch::Flush()
{
    if (vertices.empty())
        return;
    SDL_RenderSetClipRect(&renderer, &clip);
    SDL_RenderGeometry(&renderer, texture, vertices.data(), int(vertices.size()), indices.data(),
                       int(indices.size()));
    vertices.clear();
    indices.clear();
}

// Redraws everything, as the back buffer is undefined once it has been presented.
void GpuCanvas::Put(const std::vector<Stamp>& stamps, const std::vector<SDL_Rect>&)
{
    SDL_SetRenderDrawColor(&_renderer, 0, 0, 0, 255);
    SDL_RenderClear(&_renderer);
    SDL_SetRenderDrawBlendMode(&_renderer, Textures::Blending());
    Batch batch{_renderer};
    for (const Stamp& stamp : stamps)
    {
        const Print* kept = stamp.drawing ? stamp.drawing->print.get() : nullptr;
        const auto* print = static_cast<const TextureImage*>(kept);
        SDL_Texture* texture = print ? print->page->texture.get() : nullptr;
        if (texture != batch.texture || !SDL_RectEquals(&stamp.clip, &batch.clip))
        {
            batch.Flush();
            batch.texture = texture;
            batch.clip = stamp.clip;
        }
        bool soft = print && print->shared && stamp.IsWhole() && !OnWholePixels(stamp);
        batch.Add(soft ? WithBorder(stamp) : stamp, print);
    }
    batch.Flush();
    SDL_RenderSetClipRect(&_renderer, nullptr);
}

} // namespace engine
