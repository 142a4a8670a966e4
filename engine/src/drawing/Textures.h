#pragma once

#include "drawing/Canvas.h"
#include "drawing/Shelves.h"
#include <SDL2/SDL_render.h>

namespace engine
{

// A texture with one or many bitmaps.
struct TexturePage
{
    Owned<SDL_Texture, SDL_DestroyTexture> texture;
    Shelves shelves;
};

// A bitmap on the graphics card.
struct TexturePrint : Print
{
    std::shared_ptr<TexturePage> page;
    SDL_Rect area;                        // on the page
    std::optional<Shelves::Place> shared; // with others, and then there is an empty pixel around it

    TexturePrint(std::shared_ptr<TexturePage> page, SDL_Rect area, std::optional<Shelves::Place> shared = {});
    ~TexturePrint() override;
};

// Small bitmaps share textures, so that they can be drawn together. A texture lives as long as its prints.
class Textures
{
public:
    explicit Textures(SDL_Renderer& renderer) : _renderer(renderer) {}

    // The colours of bitmaps are multiplied by their alpha already.
    static SDL_BlendMode Blending();

    std::unique_ptr<TexturePrint> Add(const Bitmap& bitmap);

private:
    std::shared_ptr<TexturePage> NewPage(int width, int height);

    SDL_Renderer& _renderer;
    std::vector<std::weak_ptr<TexturePage>> _shared;
};

} // namespace engine
