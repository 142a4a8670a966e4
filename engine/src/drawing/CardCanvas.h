#pragma once

#include "drawing/Canvas.h"
#include "drawing/Shelves.h"
#include <SDL2/SDL_render.h>

namespace engine
{

using Texture = Owned<SDL_Texture, SDL_DestroyTexture>;

// Lets the graphics card put the picture together: textured triangles, as many in one call as their order
// allows. Small bitmaps share textures for that.
class CardCanvas : public Canvas
{
public:
    explicit CardCanvas(SDL_Renderer& renderer) : _renderer(renderer) {}

    void Clear(Color color) override;
    std::unique_ptr<Print> Keep(Bitmap bitmap) override;
    void Put(const std::vector<Stamp>& stamps) override;

private:
    struct Page;
    struct CardPrint;

    std::shared_ptr<Page> NewPage(int width, int height);

    SDL_Renderer& _renderer;
    std::vector<std::weak_ptr<Page>> _pages; // shared ones; they live as long as their prints
};

} // namespace engine
