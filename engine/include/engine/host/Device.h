#pragma once

#include "engine/core/Rect.h"
#include "engine/core/Signal.h"
#include <string>

namespace engine
{

// The phone that the game believes to run on. The window, tests and the command line change it at any time;
// the next frame raises `resized` if needed.
struct Device
{
    Vec2 pixels{1080, 2340};
    Edges safeArea; // covered by the notch and system bars, in pixels
    float dpi = 440;
    std::string language = "en"; // with its country, where that is known: "pt-BR"
    std::string dataFolder;      // kept between starts

    bool needsKeyboard = false; // a text field waits for what the player types
    bool staysAwake = false;    // the screen does not go dark while the player only looks

    // The canvas is exactly as wide as the design, or exactly as high.
    Vec2 design{1080, 2340};
    bool matchesHeight = false;

    // Pixels are counted from the upper left corner, world points from the middle of the canvas.
    Vec2 ToWorld(Vec2 pixel) const;
    Vec2 ToPixel(Vec2 world) const;
    Vec2 Canvas() const; // its size
    float UnitsPerPixel() const;

    Signal<> resized;     // also for the safe area
    Signal<bool> paused;  // true: the game is hidden and stands still until false; real time runs on
    Signal<bool> focused; // whether the window gets the keys
    Signal<> quitting;    // once, before anything has ended

    void OpenLink(const std::string& url); // in the system's application for it: "https://..", "mailto:.."
    void CopyText(const std::string& text);

    // The last link and the last copied text. Without a window they are only kept here.
    std::string openedLink, copiedText;
};

Device& ThisDevice();

// The language of the desktop's user.
std::string SystemLanguage();

} // namespace engine
