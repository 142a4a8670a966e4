#pragma once

#include "drawing/Textures.h"

namespace engine
{

// Draws on the GPU. Consecutive commands with the same texture and clip rectangle are drawn in one batch.
class GpuCanvas : public Canvas
{
public:
    explicit GpuCanvas(SDL_Renderer& renderer) : _renderer(renderer), _textures(renderer) {}

    std::unique_ptr<RasterImage> CreateImage(Bitmap bitmap) override { return _textures.Add(bitmap); }
    // Ignores `changed` and redraws everything.
    void Draw(const std::vector<DrawCommand>& commands, const std::vector<SDL_Rect>& changed) override;

private:
    SDL_Renderer& _renderer;
    Textures _textures;
};

} // namespace engine
