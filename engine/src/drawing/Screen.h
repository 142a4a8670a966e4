#pragma once

#include "drawing/Canvas.h"
#include <SDL2/SDL_video.h>
#include <chrono>

namespace engine
{

// The output of a window: a canvas, and how to present it.
class Screen
{
public:
    static std::unique_ptr<Screen> Of(SDL_Window& window); // on the GPU if there is one

    virtual ~Screen() = default;
    virtual engine::Canvas& Canvas() = 0;
    virtual SDL_Point Size() = 0;                // in pixels, not in window coordinates
    virtual bool ResizeCanvas() { return true; } // to the window; false if its content was lost

    // Presents the canvas, then waits for the next frame.
    virtual void Show(const std::vector<SDL_Rect>& changed) = 0;
    void Wait(); // waits as long, but presents nothing

private:
    using Time = std::chrono::steady_clock;
    Time::time_point _next;
};

} // namespace engine
