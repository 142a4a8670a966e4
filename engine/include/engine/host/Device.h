#pragma once

#include "engine/core/Rect.h"
#include "engine/core/Signal.h"
#include <string>

namespace engine
{

// The phone that the game believes to run on. The window, tests and the command line write it at any time;
// the next frame begins by telling who listens.
struct Device
{
    Vec2 pixels{1080, 2340};
    Edges safeArea; // what notch and bars take from the picture, in pixels
    float dpi = 440;
    std::string language = "en"; // with its country, where that is known: "pt-BR"
    std::string dataFolder;      // kept between starts

    bool needsKeyboard = false; // a text field waits for what the player types
    bool staysAwake = false;    // the screen does not go dark while he only looks

    // The canvas is exactly as wide as the design, or exactly as high.
    Vec2 design{1080, 2340};
    bool matchesHeight = false;

    // Pixels are counted from the upper left corner, world points are seen from the middle of the canvas.
    Vec2 ToWorld(Vec2 pixel) const;
    Vec2 ToPixel(Vec2 world) const;
    Vec2 Canvas() const; // its size

    Signal<> resized;     // also for the safe area
    Signal<bool> paused;  // true: nobody sees the game, which stands still until false; real time runs on
    Signal<bool> focused; // these are raised by whoever plays the phone, as it happens
    Signal<> quitting;    // once, while all is still there

    void OpenLink(const std::string& url); // in whatever the system has for it: "https://..", "mailto:.."
    void CopyText(const std::string& text);

    // The last of each. Without a window that is all that happens.
    std::string openedLink, copiedText;
};

Device& ThisDevice();

// The language of the desktop's user.
std::string SystemLanguage();

} // namespace engine
