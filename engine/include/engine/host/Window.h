#pragma once

#include "engine/core/Color.h"
#include <memory>
#include <string>

namespace engine
{

// The window on a desktop. It shows the phone's picture as large as it fits, and plays the phone: the mouse
// is finger 0, Escape the back key, and a hidden window is a phone in a pocket.
class Window
{
public:
    // The icon is a sprite; `surround` fills what the picture leaves free. Throws when there is no display.
    Window(const std::string& title, const std::string& icon, Vec2 size, Color surround);
    ~Window();

    // Tells the scene and ThisDevice what has happened since the last time. False once it was closed.
    bool Listen();

    // Shows the scene as it is now, and waits for the display: call it once for each Scene::Frame. When the
    // picture has stood still for a while, it rests instead, until the player does something or another thread
    // posts a result; at most `calm` seconds, after which the next wait ends. Returns how long it has rested.
    float Draw(float calm);

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
};

} // namespace engine
