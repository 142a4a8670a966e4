#pragma once

#include "drawing/Canvas.h"
#include <SDL2/SDL_video.h>
#include <chrono>

namespace engine
{

// What a window shows.
class Screen
{
public:
    static std::unique_ptr<Screen> Of(SDL_Window& window); // on the graphics card if there is one

    virtual ~Screen() = default;
    virtual engine::Canvas& Canvas() = 0;
    virtual SDL_Point Size() = 0;       // in pixels; the window may have another unit
    virtual bool Fit() { return true; } // the canvas to that size. False: its picture is lost

    virtual void Show(const std::vector<SDL_Rect>& changed) = 0; // and waits for the display
    void Wait();                                                 // as long, and leaves what the window shows

private:
    using Time = std::chrono::steady_clock;
    Time::time_point _next;
};

} // namespace engine
