#pragma once

#include "drawing/Canvas.h"

namespace engine
{

// Software renderer: composites in memory. For screenshots, and for machines without a GPU, where it is
// several times faster and more exact than SDL's software renderer.
class SoftwareCanvas : public Canvas
{
public:
    // Sets the buffer to draw into: 0xXXRRGGBB, `pitch` bytes per row. It is not owned and must stay valid.
    void SetBuffer(void* pixels, int width, int height, int pitch);

    std::unique_ptr<RasterImage> CreateImage(Bitmap bitmap) override;
    void Draw(const std::vector<DrawCommand>& commands, const std::vector<SDL_Rect>& changed) override;

private:
    void DrawBand(const SDL_Rect& band, const std::vector<DrawCommand>& commands,
                  const std::vector<Bitmap>& tinted);

    unsigned char* _pixels = nullptr;
    SDL_Rect _all{};
    int _pitch = 0;
};

} // namespace engine
