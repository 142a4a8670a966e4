#pragma once

#include "drawing/Textures.h"

namespace engine
{

// Lets the graphics card put the picture together: textured triangles, as many in one call as their order
// allows.
class CardCanvas : public Canvas
{
public:
    explicit CardCanvas(SDL_Renderer& renderer) : _renderer(renderer), _textures(renderer) {}

    std::unique_ptr<Print> Keep(Bitmap bitmap) override { return _textures.Add(bitmap); }
    void Put(const std::vector<Stamp>& stamps, const std::vector<SDL_Rect>& changed) override; // always all

private:
    SDL_Renderer& _renderer;
    Textures _textures;
};

} // namespace engine
