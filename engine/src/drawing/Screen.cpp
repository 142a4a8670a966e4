/*
 * Presents frames in an SDL window, either through a GPU renderer or from a surface in memory that
 * is copied to the window. Screen::Of chooses between the two, and both keep to 60 frames per
 * second with Screen::Wait. In the software case ResizeCanvas must run before the first Show,
 * because it creates the surface that is drawn into and copied.
 */
#include "drawing/Screen.h"

#include "drawing/GpuCanvas.h"
#include "drawing/SoftwareCanvas.h"
#include "engine/values/Texts.h"
#include <SDL2/SDL_hints.h>
#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <thread>

namespace engine
{

namespace
{

using Renderer = Owned<SDL_Renderer, SDL_DestroyRenderer>;

class GpuScreen : public Screen
{
public:
    GpuScreen(SDL_Window& window, Renderer renderer)
        : _window(window), _renderer(std::move(renderer)), _canvas(*_renderer)
    {
    }

    SDL_Point Size() override
    {
        SDL_Point size{};
        SDL_GetRendererOutputSize(_renderer.get(), &size.x, &size.y);
        return size;
    }
    engine::Canvas& Canvas() override { return _canvas; }
    void Show(const std::vector<SDL_Rect>&) override
    {
        SDL_RenderPresent(_renderer.get()); // waits for the display
        // On a 144 Hz display vsync would let 144 frames through, so Wait slows them to 60.
        if (IsFastDisplay())
            Wait();
    }

private:
    // Whether vsync alone would exceed 60 frames per second.
    bool IsFastDisplay() const
    {
        // If the display mode can't be read, the pace is left to vsync alone.
        SDL_DisplayMode mode{};
        return SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(&_window), &mode) == 0 &&
               mode.refresh_rate > 60;
    }

    SDL_Window& _window;
    // Must stay declared before _canvas, which is constructed from it and has to be destroyed
    // first.
    Renderer _renderer;
    GpuCanvas _canvas;
};

class SoftwareScreen : public Screen
{
public:
    explicit SoftwareScreen(SDL_Window& window) : _window(window) {}

    SDL_Point Size() override
    {
        // Asked for anew each time, since SDL replaces this surface when the window is resized.
        // The window owns it.
        SDL_Surface* surface = SDL_GetWindowSurface(&_window);
        if (!surface)
            throw std::runtime_error(std::string("the window can't be drawn: ") + SDL_GetError());
        return {surface->w, surface->h};
    }
    engine::Canvas& Canvas() override { return _canvas; }
    bool ResizeCanvas() override
    {
        SDL_Point size = Size();
        if (_pixels && _pixels->w == size.x && _pixels->h == size.y)
            return true;
        _pixels.reset(SDL_CreateRGBSurfaceWithFormat(0, size.x, size.y, 32, SDL_PIXELFORMAT_RGB888));
        // The reset above freed the old pixels, so the canvas has to get the new address and pitch
        // before it draws again.
        _canvas.SetBuffer(_pixels->pixels, size.x, size.y, _pixels->pitch);
        return false;
    }
    void Show(const std::vector<SDL_Rect>& changed) override
    {
        std::vector<SDL_Rect> areas;
        SDL_Rect all{0, 0, _pixels->w, _pixels->h};
        for (const SDL_Rect& area : changed)
            if (SDL_Rect seen; SDL_IntersectRect(&area, &all, &seen))
            {
                // Stored before the blit, because SDL_BlitSurface writes the final target
                // rectangle back into `seen`.
                areas.push_back(seen);
                SDL_BlitSurface(_pixels.get(), &seen, SDL_GetWindowSurface(&_window), &seen);
            }
        SDL_UpdateWindowSurfaceRects(&_window, areas.data(), int(areas.size()));
        Wait();
    }

private:
    SDL_Window& _window;
    Owned<SDL_Surface, SDL_FreeSurface> _pixels; // the window may have another pixel format
    SoftwareCanvas _canvas;
};

} // namespace

void Screen::Wait()
{
    std::this_thread::sleep_until(_next);
    // Normally the next deadline is 16,666 µs after the last, so small delays in waking don't add
    // up. After a late frame it is the current time instead: missed frames are dropped, not made
    // up for in a burst.
    _next = std::max(_next + std::chrono::microseconds(1'000'000 / 60), Time::now());
}

// False for drivers that emulate a GPU, as in virtual machines: SoftwareCanvas is ten times faster.
static bool IsRealGpu()
{
    constexpr unsigned Renderer = 0x1F01; // GL_RENDERER
    auto ask = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
    const char* answer = ask ? ask(Renderer) : nullptr;
    // Without an answer the name is empty, matches no emulator and counts as a real GPU.
    const std::string name = ToLowerAscii(answer ? answer : "");
    return std::ranges::none_of(std::array{"llvmpipe", "softpipe", "swrast", "software", "swiftshader"},
                                [&](const char* emulated) { return name.find(emulated) != name.npos; });
}

// Checks /dev/dri first: without a GPU, SDL would load a software driver, which takes long and 100 MB.
std::unique_ptr<Screen> Screen::Of(SDL_Window& window)
{
    if (std::filesystem::exists("/dev/dri"))
        if (Renderer renderer{
                SDL_CreateRenderer(&window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC)};
            renderer && IsRealGpu())
            return std::make_unique<GpuScreen>(window, std::move(renderer));
    // Keeps SDL from putting a renderer behind the window surface, so it must be set before
    // SoftwareScreen first asks for that surface. A rejected renderer is already destroyed here,
    // as its scope ended with the if.
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    return std::make_unique<SoftwareScreen>(window);
}

} // namespace engine
