#pragma once

#include "drawing/Canvas.h"
#include <SDL2/SDL_video.h>

namespace engine
{

// What a window shows.
class Screen
{
public:
    static std::unique_ptr<Screen> Of(SDL_Window& window); // on the graphics card if there is one

    virtual ~Screen() = default;
    virtual SDL_Point Size() = 0; // in pixels; the window may have another unit
    virtual engine::Canvas& Canvas() = 0;
    virtual void Clear(Color color) = 0; // first in each frame
    virtual void Show() = 0;             // and waits for the display
};

} // namespace engine
