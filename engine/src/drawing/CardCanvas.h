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

    void Clear(Color color) override;
    std::unique_ptr<Print> Keep(Bitmap bitmap) override { return _textures.Add(bitmap); }
    void Put(const std::vector<Stamp>& stamps) override;

private:
    SDL_Renderer& _renderer;
    Textures _textures;
};

} // namespace engine
