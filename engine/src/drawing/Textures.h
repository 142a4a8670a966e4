#pragma once

#include "drawing/AtlasPacker.h"
#include "drawing/Canvas.h"
#include <SDL2/SDL_render.h>

namespace engine
{

// A texture with one large bitmap, or an atlas of small ones.
struct TexturePage
{
    Owned<SDL_Texture, SDL_DestroyTexture> texture;
    AtlasPacker packer;
};

// A bitmap on the GPU.
struct TextureImage : RasterImage
{
    std::shared_ptr<TexturePage> page;
    SDL_Rect area;                                // in the texture
    std::optional<AtlasPacker::Place> atlasPlace; // place in an atlas, with a border of 1 transparent pixel

    TextureImage(std::shared_ptr<TexturePage> page, SDL_Rect area,
                 std::optional<AtlasPacker::Place> atlasPlace = {});
    ~TextureImage() override;
};

// Uploads bitmaps to the GPU. Small ones share a texture (atlas), so that they can be drawn in one batch. A
// texture is released with the last of its images.
class Textures
{
public:
    explicit Textures(SDL_Renderer& renderer) : _renderer(renderer) {}

    // For colors with premultiplied alpha.
    static SDL_BlendMode Blending();

    std::unique_ptr<TextureImage> Add(const Bitmap& bitmap);

private:
    std::shared_ptr<TexturePage> NewPage(int width, int height);

    SDL_Renderer& _renderer;
    std::vector<std::weak_ptr<TexturePage>> _atlases;
};

} // namespace engine
