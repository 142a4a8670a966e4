#include "drawing/Screen.h"

#include "drawing/CardCanvas.h"
#include "drawing/PixelCanvas.h"
#include <SDL2/SDL_hints.h>
#include <chrono>
#include <filesystem>
#include <stdexcept>
#include <thread>

namespace engine
{

namespace
{

using Renderer = Owned<SDL_Renderer, SDL_DestroyRenderer>;

class CardScreen : public Screen
{
public:
    explicit CardScreen(Renderer renderer) : _renderer(std::move(renderer)), _canvas(*_renderer) {}

    SDL_Point Size() override
    {
        SDL_Point size{};
        SDL_GetRendererOutputSize(_renderer.get(), &size.x, &size.y);
        return size;
    }
    engine::Canvas& Canvas() override { return _canvas; }
    void Clear(Color color) override { _canvas.Clear(color); }
    void Show() override { SDL_RenderPresent(_renderer.get()); }

private:
    Renderer _renderer;
    CardCanvas _canvas;
};

class PixelScreen : public Screen
{
public:
    explicit PixelScreen(SDL_Window& window) : _window(window) {}

    SDL_Point Size() override
    {
        SDL_Surface* surface = SDL_GetWindowSurface(&_window);
        if (!surface)
            throw std::runtime_error(std::string("the window can't be drawn: ") + SDL_GetError());
        return {surface->w, surface->h};
    }
    engine::Canvas& Canvas() override { return _canvas; }
    void Clear(Color color) override
    {
        SDL_Point size = Size();
        if (!_pixels || _pixels->w != size.x || _pixels->h != size.y)
        {
            _pixels.reset(SDL_CreateRGBSurfaceWithFormat(0, size.x, size.y, 32, SDL_PIXELFORMAT_RGB888));
            _canvas.Use(_pixels->pixels, size.x, size.y, _pixels->pitch);
        }
        _canvas.Clear(color);
    }
    void Show() override
    {
        SDL_BlitSurface(_pixels.get(), nullptr, SDL_GetWindowSurface(&_window), nullptr);
        SDL_UpdateWindowSurface(&_window);
        std::this_thread::sleep_until(_next);
        _next = std::max(_next + std::chrono::microseconds(1'000'000 / 60), Time::now());
    }

private:
    using Time = std::chrono::steady_clock;

    SDL_Window& _window;
    Owned<SDL_Surface, SDL_FreeSurface> _pixels; // the window may want another kind
    PixelCanvas _canvas;
    Time::time_point _next;
};

} // namespace

// Without a card SDL would find a driver that plays one, which starts slowly and takes 100 MB.
std::unique_ptr<Screen> Screen::Of(SDL_Window& window)
{
    if (std::filesystem::exists("/dev/dri"))
        if (Renderer renderer{
                SDL_CreateRenderer(&window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC)})
            return std::make_unique<CardScreen>(std::move(renderer));
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    return std::make_unique<PixelScreen>(window);
}

} // namespace engine
