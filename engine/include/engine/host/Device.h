#pragma once

#include "engine/tasks/Value.h"
#include "engine/values/Rect.h"
#include <string>

namespace engine
{

// The simulated phone on which the game runs: screen, language, data folder. The window, tests and
// command-line options may change it at any time; the next frame raises `resized` if necessary.
struct Device
{
    Vec2 pixels{1080, 2340}; // screen resolution
    Edges safeArea;          // insets that the notch and system bars cover, in pixels
    float dpi = 440;
    std::string language = "en"; // language tag, with the region if known: "pt-BR"
    std::string dataFolder;      // for saved data, which persists between runs

    bool needsKeyboard = false; // a TextField has the focus
    bool staysAwake = false;    // prevents the screen from turning off without input

    // Reference resolution of the layouts, in canvas units. The canvas has its width, or its height if
    // matchesHeight is true; the other side follows from the aspect ratio of the screen.
    Vec2 design{1080, 2340};
    bool matchesHeight = false;

    // Pixels are relative to the upper left corner of the screen, world points to the center of the canvas.
    Vec2 ToWorld(Vec2 pixel) const;
    Vec2 ToPixel(Vec2 world) const;
    Vec2 CanvasSize() const; // in canvas units
    float UnitsPerPixel() const;

    Signal<> resized;           // the resolution, safe area, dpi or design has changed
    Value<bool> paused = false; // true: in the background; stops game time, not real time, until false
    Value<bool> focused = true; // whether the window has the keyboard focus
    Signal<> quitting;          // once, before the shutdown: save data here

    void OpenLink(const std::string& url); // in the browser or mail program: "https://..", "mailto:.."
    void CopyText(const std::string& text);

    // The last opened link and copied text, for tests. Without a window, nothing else happens to them.
    std::string openedLink, copiedText;
};

Device& ThisDevice();

// The language of the user's desktop, from LC_ALL, LC_MESSAGES or LANG: "pt-BR".
std::string SystemLanguage();

} // namespace engine
