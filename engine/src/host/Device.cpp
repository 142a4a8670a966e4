/*
 * Converts between window pixels and canvas units, opens links, copies text and finds the language
 * of the system. ThisDevice returns the one shared object. The conversions compute their result
 * from its current sizes on each call, so nothing has to be refreshed after a change.
 */
#include "engine/host/Device.h"

#include "engine/host/Log.h"
#include <SDL2/SDL.h>
#include <algorithm>
#include <cstdlib>

namespace engine
{

Device& ThisDevice()
{
    static Device device;
    return device;
}

Vec2 Device::CanvasSize() const
{
    if (!(pixels.x > 0 && pixels.y > 0)) // a window that is being minimized
        return design;
    // For a design of 1920 x 1080 and a window of 2560 x 1080, matching the height gives 2560 x
    // 1080, and matching the width 1920 x 810.
    return matchesHeight ? Vec2{design.y * pixels.x / pixels.y, design.y}
                         : Vec2{design.x, design.x * pixels.y / pixels.x};
}

float Device::UnitsPerPixel() const
{
    return pixels.y > 0 ? CanvasSize().y / pixels.y : 1;
}

// The world's origin is the middle of the window, and y points up: with 0.75 units per pixel, the
// upper left of 2560 x 1440 is (-960, 540).
Vec2 Device::ToWorld(Vec2 pixel) const
{
    float unit = UnitsPerPixel();
    return {(pixel.x - pixels.x / 2) * unit, (pixels.y / 2 - pixel.y) * unit};
}

Vec2 Device::ToPixel(Vec2 world) const
{
    float unit = UnitsPerPixel();
    return {world.x / unit + pixels.x / 2, pixels.y / 2 - world.y / unit};
}

static bool HasDesktop()
{
    const char* driver = SDL_GetCurrentVideoDriver(); // nullptr before the first window opens
    return driver && driver != std::string("dummy") && driver != std::string("offscreen");
}

static bool HasScheme(const std::string& url)
{
    // Setting the bit 32 turns upper case into lower case.
    auto isLetter = [](char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; };
    auto fits = [=](char c) {
        return isLetter(c) || (c >= '0' && c <= '9') || c == '+' || c == '-' || c == '.';
    };
    size_t colon = url.find(':');
    return colon != url.npos && isLetter(url[0]) && std::all_of(url.begin(), url.begin() + long(colon), fits);
}

void Device::OpenLink(const std::string& url)
{
    if (!HasScheme(url))
        return Log::Warning("This is no link: " + url);
    // Kept even without a desktop, where nothing opens.
    openedLink = url;
    if (HasDesktop() && SDL_OpenURL(url.c_str()) != 0)
        Log::Warning("Can't open " + url + ": " + SDL_GetError());
}

void Device::CopyText(const std::string& text)
{
    copiedText = text;
    if (HasDesktop() && SDL_SetClipboardText(text.c_str()) != 0)
        Log::Warning(std::string("Can't copy a text: ") + SDL_GetError());
}

std::string SystemLanguage()
{
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    {
        const char* value = std::getenv(name);
        if (!value || !*value)
            continue;
        std::string locale = value; // "pt_BR.UTF-8", "sr_RS@latin", "C"
        // Without a suffix the whole length is kept. "C.UTF-8" becomes "C" and so "en".
        locale.resize(std::min(locale.find_first_of(".@"), locale.size()));
        std::ranges::replace(locale, '_', '-');
        return locale == "C" || locale == "POSIX" ? "en" : locale;
    }
    return "en";
}

} // namespace engine
