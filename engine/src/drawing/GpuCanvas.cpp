/*
 * Turns draw commands into triangles and hands them to SDL in the order of the list, so that later
 * commands cover earlier ones. Draw gathers them in a Batch, which it flushes when the texture or
 * the clip rectangle changes and once more at the end. Positions stay in pixels, while colors are
 * multiplied by their alpha and source rectangles become fractions of the page's texture.
 */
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

    void Add(const DrawCommand& command, const TextureImage* image);
    void Flush();
};

} // namespace

static SDL_Color ToBytes(Color color)
{
    // Clamps first, as a part above 1 would wrap around in a byte. White with an alpha of 0.5
    // becomes 128 in all four parts.
    auto byte = [](float part) { return Uint8(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    return {byte(color.r * color.a), byte(color.g * color.a), byte(color.b * color.a), byte(color.a)};
}

// The command's source rectangle in texture coordinates, from 0 to 1.
static SDL_FRect SourceOf(const DrawCommand& command, const TextureImage& image)
{
    int width = 0, height = 0;
    SDL_QueryTexture(image.page->texture.get(), nullptr, nullptr, &width, &height);
    const SDL_Rect& part = command.raster->part;
    // From the raster to its part, then to the part's place on the page: source.x 110, part.x 100
    // and area.x 300 give pixel 310 of the page.
    return {(command.source.x - part.x + image.area.x) / width,
            (command.source.y - part.y + image.area.y) / height, command.source.w / width,
            command.source.h / height};
}

void Batch::Add(const DrawCommand& command, const TextureImage* image)
{
    SDL_FRect source = image ? SourceOf(command, *image) : SDL_FRect{};
    SDL_Color color = ToBytes(command.color);
    int first = int(vertices.size());
    for (int i = 0; i < 4; ++i)
    {
        bool right = i == 1 || i == 2, below = i >= 2;
        vertices.push_back({{command.corners[i].x, command.corners[i].y},
                            color,
                            {source.x + (right ? source.w : 0), source.y + (below ? source.h : 0)}});
    }
    // Two triangles that share the diagonal from upper left to lower right. The second command of
    // a batch starts at vertex 4 and adds 4, 5, 6, 4, 6, 7.
    for (int corner : {0, 1, 2, 0, 2, 3})
        indices.push_back(first + corner);
}

static bool OnWholePixels(const DrawCommand& command)
{
    return std::all_of(command.corners.begin(), command.corners.end(), [](Vec2 corner) {
        return corner.x == std::floor(corner.x) && corner.y == std::floor(corner.y);
    });
}

// Adds the transparent border around the texture area, which antialiases the edges of rotated images.
static DrawCommand WithBorder(DrawCommand command)
{
    SDL_FRect& source = command.source;
    auto& [upperLeft, upperRight, lowerRight, lowerLeft] = command.corners;
    // The steps on the screen for one source pixel. If 10 source pixels are drawn 20 wide, x is 2
    // pixels long, so the picture keeps its scale when both rectangles grow.
    Vec2 x = (upperRight - upperLeft) / source.w, y = (lowerLeft - upperLeft) / source.h;
    upperLeft += y * -1 - x;
    upperRight += x - y;
    lowerRight += x + y;
    lowerLeft += y - x;
    source = {source.x - 1, source.y - 1, source.w + 2, source.h + 2};
    return command;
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
void GpuCanvas::Draw(const std::vector<DrawCommand>& commands, const std::vector<SDL_Rect>&)
{
    SDL_SetRenderDrawColor(&_renderer, 0, 0, 0, 255);
    SDL_RenderClear(&_renderer);
    // Counts for batches without a texture; the others blend as their texture says.
    SDL_SetRenderDrawBlendMode(&_renderer, Textures::Blending());
    Batch batch{_renderer};
    for (const DrawCommand& command : commands)
    {
        const auto* image =
            command.raster ? static_cast<const TextureImage*>(command.raster->image.get()) : nullptr;
        SDL_Texture* texture = image ? image->page->texture.get() : nullptr;
        if (texture != batch.texture || !SDL_RectEquals(&command.clip, &batch.clip))
        {
            batch.Flush();
            batch.texture = texture;
            batch.clip = command.clip;
        }
        // A cut edge would show neighboring pixels of the picture instead of the transparent
        // border, so only whole images get it.
        bool soft = image && image->atlasPlace && command.IsWhole() && !OnWholePixels(command);
        batch.Add(soft ? WithBorder(command) : command, image);
    }
    batch.Flush();
    SDL_RenderSetClipRect(&_renderer, nullptr);
}

} // namespace engine
