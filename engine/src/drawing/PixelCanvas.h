#pragma once

#include "drawing/Canvas.h"

namespace engine
{

// Puts the picture together in memory: for pictures without a window, and for machines without a graphics
// card, where it is several times as quick and more exact than SDL's own way.
class PixelCanvas : public Canvas
{
public:
    // The pixels that it draws on, 0xXXRRGGBB, `pitch` bytes from row to row. They belong to somebody else.
    void Use(void* pixels, int width, int height, int pitch);

    std::unique_ptr<Print> Keep(Bitmap bitmap) override;
    void Put(const std::vector<Stamp>& stamps, const std::vector<SDL_Rect>& changed) override;

private:
    Surface _surface;
    Context _context;
};

} // namespace engine
