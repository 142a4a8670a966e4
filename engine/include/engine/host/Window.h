#pragma once

#include "engine/values/Color.h"
#include <memory>
#include <string>

namespace engine
{

// A desktop window that simulates a phone: shows its screen as large as it fits, and forwards input to the
// scene. The mouse is pointer 0, Escape the back key, and hiding the window pauses the game.
class Window
{
public:
    // `icon` is a sprite, `surround` the color around the phone's screen. Throws if there is no display.
    Window(const std::string& title, const std::string& icon, Vec2 size, Color surround);
    ~Window();

    // Polls events and passes them to the scene and ThisDevice. Returns false if the window was closed.
    bool PollEvents();

    // Draws the scene and waits for the display (vsync). Call it once after each Scene::Frame. If nothing has
    // changed for some frames, it saves power and sleeps until there is input or a result from another
    // thread, but for `maxSleep` seconds at most, see Scene::SecondsToNextTimer. Returns how long it slept.
    float Draw(float maxSleep);

private:
    struct Impl;
    std::unique_ptr<Impl> _impl;
};

} // namespace engine
