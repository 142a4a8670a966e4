/*
 * Opens an SDL window that shows a phone's screen and passes its input to Scene. PollEvents drains
 * SDL's queue through Impl::OnEvent, which turns window positions into world positions and tracks
 * the pressed pointers. Draw paints what changed, prerenders in the time left, and sleeps once the
 * picture has been still for a while. Both share Impl, whose isHidden and unchangedFrames decide
 * how the next Draw behaves.
 */
#include "engine/host/Window.h"

#include "drawing/Painter.h"
#include "drawing/Screen.h"
#include "drawing/Sprite.h"
#include "engine/host/Device.h"
#include "engine/tasks/Threads.h"
#include "engine/tree/Scene.h"
#include "tasks/ThreadPool.h"
#include <SDL2/SDL.h>
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <map>
#include <stdexcept>

namespace engine
{

namespace
{

// Impl's first member, so SDL's video is up before the window, screen and cursors are made, and
// shuts down after they are gone.
struct Video
{
    Video()
    {
        // OnEvent handles fingers and the mouse separately, so with those events one tap would
        // press twice: as a finger and as Mouse.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");       // no additional mouse events for touches
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"); // the click that focuses the window counts, too
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
            throw std::runtime_error(std::string("no display: ") + SDL_GetError());
    }
    ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
};

using SdlWindow = Owned<SDL_Window, SDL_DestroyWindow>;
using Cursor = Owned<SDL_Cursor, SDL_FreeCursor>;

} // namespace

static constexpr SDL_FingerID Mouse = -1; // no finger has this id

// Without a display, SDL falls back to its invisible "offscreen" driver. That only counts as a display if
// SDL_VIDEODRIVER asks for it.
static bool HasDisplay()
{
    return std::getenv("SDL_VIDEODRIVER") || std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
}

// Opens a window of this size, or scaled down to fit the display, with its title bar.
static SdlWindow OpenWindow(const std::string& title, Vec2 size)
{
    if (!HasDisplay())
        throw std::runtime_error("no display");
    SDL_Rect display{};
    // One factor for both sides keeps the proportions, and 0.9 leaves a tenth of the height for
    // the title bar: 1000 x 2000 on a usable 1920 x 1000 takes min(1, 1.92, 0.45) and becomes 450
    // x 900. If the bounds are unknown, the size stays as asked.
    if (SDL_GetDisplayUsableBounds(0, &display) == 0)
        size = size * std::min({1.f, display.w / size.x, 0.9f * display.h / size.y});
    SdlWindow window(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                      int(size.x), int(size.y),
                                      SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    if (!window)
        throw std::runtime_error(std::string("no window: ") + SDL_GetError());
    return window;
}

// Undoes premultiplied alpha: 0x80400000 has alpha 128 and red 64, and 64 * 255 / 128 gives red
// 127. An alpha of at least 1 avoids dividing by zero for clear pixels. No channel may exceed its
// alpha, or the quotient passes 255 and spills into the next channel.
static uint32_t DividedByAlpha(uint32_t pixel)
{
    uint32_t alpha = std::max(1u, pixel >> 24), divided = pixel & 0xFF000000;
    for (int shift : {0, 8, 16})
        divided |= (pixel >> shift & 255) * 255 / alpha << shift;
    return divided;
}

static void SetIcon(SDL_Window& window, const std::string& icon)
{
    std::shared_ptr<const Sprite> sprite = Sprite::At(icon);
    if (!sprite)
        return;
    constexpr int Side = 128;
    Bitmap bitmap(Side, Side, sprite->BrushFor({Side, Side}));
    std::transform(bitmap.Row(0), bitmap.Row(Side), bitmap.Row(0), DividedByAlpha);
    // The surface borrows the bitmap's pixels instead of copying them; declared after the bitmap,
    // it is freed first.
    Owned<SDL_Surface, SDL_FreeSurface> surface(SDL_CreateRGBSurfaceWithFormatFrom(
        bitmap.Row(0), Side, Side, 32, Side * int(sizeof(uint32_t)), SDL_PIXELFORMAT_ARGB8888));
    SDL_SetWindowIcon(&window, surface.get());
}

struct Window::Impl
{
    Impl(const std::string& title, Vec2 size, Color surround)
        : window(OpenWindow(title, size)), surround(surround)
    {
    }

    Video video;
    SdlWindow window;
    Color surround;
    std::unique_ptr<Screen> screen = Screen::Of(*window);
    Painter painter{screen->Canvas()};
    Cursor arrow{SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW)},
        hand{SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND)};
    std::map<SDL_FingerID, Pointer> pointers; // those that are down
    int lastTouchId = 0;                      // pointer id
    bool isHidden = false;
    int unchangedFrames = 0; // since the last change on the screen

    SDL_Rect PhoneArea() const;
    Vec2 ToWorld(Vec2 fraction) const; // from 0, 0 to 1, 1 across the window
    Vec2 MouseToWorld(int x, int y) const;

    bool OnEvent(const SDL_Event& event);
    void HandleWindowEvent(Uint8 event);
    void HandleKey(const SDL_KeyboardEvent& key);
    void Press(Vec2 world, SDL_FingerID finger);
    void Drag(Vec2 world, SDL_FingerID finger);
    void Release(Vec2 world, SDL_FingerID finger);
    void ReleaseAll();
    void HandleWheel(const SDL_MouseWheelEvent& wheel);
    void UpdateCursor();
    float Sleep(float maxSeconds);
};

// The area of the phone's screen in the window: as large as fits, and centered.
SDL_Rect Window::Impl::PhoneArea() const
{
    SDL_Point room = screen->Size();
    Vec2 phone = ThisDevice().pixels;
    // The tighter side sets the scale: a phone of 500 x 1000 in a room of 1000 x 800 takes min(2,
    // 0.8) and gets 400 x 800 at 300, 0. Sides of at least 1 keep ToWorld from dividing by zero.
    float scale = std::min(room.x / phone.x, room.y / phone.y);
    int width = std::max(1, int(std::lround(phone.x * scale))),
        height = std::max(1, int(std::lround(phone.y * scale)));
    return {(room.x - width) / 2, (room.y - height) / 2, width, height};
}

// Goes from the fraction to canvas pixels, then to the phone's own pixels. In the example of
// PhoneArea, 0.5, 0.5 is 500, 400 on the canvas, 200, 400 within the phone's area and, times 500 /
// 400, pixel 250, 500: the middle of the phone.
Vec2 Window::Impl::ToWorld(Vec2 fraction) const
{
    SDL_Point room = screen->Size();
    SDL_Rect phone = PhoneArea();
    float scale = ThisDevice().pixels.x / phone.w;
    return ThisDevice().ToWorld(
        {(fraction.x * room.x - phone.x) * scale, (fraction.y * room.y - phone.y) * scale});
}

// Mouse positions are in window units, which can differ from the canvas's pixels on a high-DPI
// display; a fraction of the window fits both.
Vec2 Window::Impl::MouseToWorld(int x, int y) const
{
    int width = 1, height = 1;
    SDL_GetWindowSize(window.get(), &width, &height);
    return ToWorld({float(x) / width, float(y) / height});
}

static bool IsOnPhone(Vec2 world)
{
    Vec2 half = ThisDevice().CanvasSize() / 2;
    return std::abs(world.x) <= half.x && std::abs(world.y) <= half.y;
}

// ---------------------------------------------------------------- input

void Window::Impl::Press(Vec2 world, SDL_FingerID finger)
{
    // Only the press has to be on the phone; after that, the pointer may be dragged and released
    // outside. A second press of a finger that is already down is dropped.
    if (!IsOnPhone(world) || pointers.contains(finger))
        return;
    // The mouse is 0 and touches count up from 1, so a finger id that SDL uses again still gets a
    // new pointer id.
    const int id = finger == Mouse ? 0 : ++lastTouchId;
    pointers[finger] = {.id = id, .at = world};
    Scene::Press(world, id);
}

void Window::Impl::Drag(Vec2 world, SDL_FingerID finger)
{
    auto pointer = pointers.find(finger);
    if (pointer == pointers.end())
        return;
    // ReleaseAll has no event to take a position from, so it releases here.
    pointer->second.at = world;
    Scene::Drag(world, pointer->second.id);
}

void Window::Impl::Release(Vec2 world, SDL_FingerID finger)
{
    if (auto pointer = pointers.extract(finger))
        Scene::Release(world, pointer.mapped().id);
}

// SDL doesn't report what is released while the window is hidden.
void Window::Impl::ReleaseAll()
{
    // The map is emptied first, so a button-up that arrives later finds no entry and the scene
    // doesn't get a second release.
    for (const auto& [finger, pointer] : std::exchange(pointers, {}))
        Scene::Release(pointer.at, pointer.id);
}

void Window::Impl::HandleWheel(const SDL_MouseWheelEvent& wheel)
{
    constexpr float Notch = 150; // units per wheel notch
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    Scene::Wheel()({.at = MouseToWorld(x, y), .moved = Vec2{wheel.preciseX, -wheel.preciseY} * Notch});
}

void Window::Impl::HandleKey(const SDL_KeyboardEvent& key)
{
    switch (key.keysym.sym)
    {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
        // A held Escape or back key goes back once, while held Backspace and Enter keep typing.
        if (!key.repeat)
            Scene::PressBackKey();
        break;
    case SDLK_BACKSPACE:
        Scene::Type("\b");
        break;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        Scene::Type("\n");
        break;
    }
}

void Window::Impl::HandleWindowEvent(Uint8 event)
{
    painter.RedrawAll(); // the window contents may be lost: redraw everything
    bool hides = event == SDL_WINDOWEVENT_HIDDEN || event == SDL_WINDOWEVENT_MINIMIZED;
    bool shows = event == SDL_WINDOWEVENT_SHOWN || event == SDL_WINDOWEVENT_RESTORED;
    bool gains = event == SDL_WINDOWEVENT_FOCUS_GAINED, loses = event == SDL_WINDOWEVENT_FOCUS_LOST;
    if (hides)
        ReleaseAll();
    // Hiding can arrive as two events, hidden and minimized; only the one that changes isHidden
    // sets paused. Focus events stop before the exchange, which would otherwise mark the window as
    // shown.
    if ((hides || shows) && std::exchange(isHidden, hides) != hides)
        ThisDevice().paused.Set(hides);
    if (gains || loses)
        ThisDevice().focused.SetIfDifferent(gains);
}

bool Window::Impl::OnEvent(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_QUIT:
        return false;
    case SDL_WINDOWEVENT:
        HandleWindowEvent(event.window.event);
        break;
    case SDL_KEYDOWN:
        HandleKey(event.key);
        break;
    case SDL_TEXTINPUT:
        Scene::Type(event.text.text);
        break;
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT)
            Press(MouseToWorld(event.button.x, event.button.y), Mouse);
        break;
    case SDL_MOUSEMOTION:
        Drag(MouseToWorld(event.motion.x, event.motion.y), Mouse);
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            Release(MouseToWorld(event.button.x, event.button.y), Mouse);
        break;
    case SDL_MOUSEWHEEL:
        HandleWheel(event.wheel);
        break;
    case SDL_FINGERDOWN:
        Press(ToWorld({event.tfinger.x, event.tfinger.y}), event.tfinger.fingerId);
        break;
    case SDL_FINGERMOTION:
        Drag(ToWorld({event.tfinger.x, event.tfinger.y}), event.tfinger.fingerId);
        break;
    case SDL_FINGERUP:
        Release(ToWorld({event.tfinger.x, event.tfinger.y}), event.tfinger.fingerId);
        break;
    }
    return true;
}

// ---------------------------------------------------------------- output

static bool IsInteractive(Ref<Node> node)
{
    // Climbs from the node that was hit, so a label inside a button counts through the button.
    // Clicks also need clickable; drags don't.
    for (; node; node = node->Parent())
        if ((node->clicked.WasEverUsed() && node->clickable) || node->dragged.WasEverUsed())
            return true;
    return false;
}

void Window::Impl::UpdateCursor()
{
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    Vec2 at = MouseToWorld(x, y);
    bool isInteractive =
        SDL_GetMouseFocus() == window.get() && IsOnPhone(at) && IsInteractive(Scene::HitTest(at));
    SDL_Cursor* wanted = (isInteractive ? hand : arrow).get();
    if (SDL_GetCursor() != wanted)
        SDL_SetCursor(wanted);
}

// Sleeps until there is input or another thread posts a result. Returns for how many seconds; time in which
// the process was stopped doesn't count.
float Window::Impl::Sleep(float maxSeconds)
{
    auto start = std::chrono::steady_clock::now();
    // With null, the event stays queued for PollEvents. Rounding up makes 0.4 ms a wait of 1 ms,
    // where rounding down would not wait at all. Resetting unchangedFrames keeps Draw awake for
    // the frames after the input.
    if (SDL_WaitEventTimeout(nullptr, int(std::ceil(maxSeconds * 1000))))
        unchangedFrames = 0;
    const std::chrono::duration<float> slept = std::chrono::steady_clock::now() - start;
    return std::min(slept.count(), maxSeconds);
}

Window::Window(const std::string& title, const std::string& icon, Vec2 size, Color surround)
    : _impl(std::make_unique<Impl>(title, size, surround))
{
    SetIcon(*_impl->window, icon);
    SetFramesWaitForWorkers(false);
    SetPostCallback([] {
        SDL_Event event{.type = SDL_USEREVENT}; // wakes Impl::Sleep
        SDL_PushEvent(&event);
    });
}

Window::~Window()
{
    // Has to come before _impl is destroyed: a later post would push its event after SDL's video
    // has shut down.
    SetPostCallback(nullptr);
}

bool Window::PollEvents()
{
    bool isOpen = true;
    // With &= the loop goes on after a quit: the remaining events are still handled, and the
    // result stays false.
    for (SDL_Event event; SDL_PollEvent(&event);)
        isOpen &= _impl->OnEvent(event);
    if (ThisDevice().needsKeyboard != bool(SDL_IsTextInputActive()))
        ThisDevice().needsKeyboard ? SDL_StartTextInput() : SDL_StopTextInput();
    // Equal means that something has to change: staysAwake asks for the opposite of an enabled
    // screen saver.
    if (ThisDevice().staysAwake == bool(SDL_IsScreenSaverEnabled()))
        ThisDevice().staysAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    return isOpen;
}

float Window::Draw(float maxSleep)
{
    // Seconds to sleep at most, with the window visible and hidden: components may poll in OnFrame.
    constexpr float MaxSleepVisible = 0.08f, MaxSleepHidden = 1;
    // Unchanged frames before sleeping: more than SteadyFrames in Painter.cpp, after which a node that was
    // scaled is drawn sharp.
    constexpr int FramesBeforeSleep = 12;
    constexpr std::chrono::milliseconds PrerenderTime(5); // from the start of Draw
    const auto start = std::chrono::steady_clock::now();
    if (_impl->isHidden)
        return _impl->Sleep(std::min(maxSleep, MaxSleepHidden));
    _impl->UpdateCursor();
    if (!_impl->screen->ResizeCanvas())
        _impl->painter.RedrawAll();
    std::vector<SDL_Rect> changed = _impl->painter.Draw(_impl->PhoneArea(), _impl->surround);
    bool isReady = false;
    // At least one step runs even if painting took longer than PrerenderTime, so prerendering
    // still advances in slow frames.
    do
        isReady = !_impl->painter.PrerenderStep();
    while (!isReady && std::chrono::steady_clock::now() < start + PrerenderTime);
    // Counts only frames with nothing painted and nothing left to prerender. The 13th in a row may
    // sleep, and so may those after it, as a sleep that times out doesn't reset the count. If
    // maxSleep is 1/60 s or less, the frame goes to Wait instead.
    _impl->unchangedFrames = changed.empty() && isReady ? _impl->unchangedFrames + 1 : 0;
    if (_impl->unchangedFrames > FramesBeforeSleep && maxSleep > 1 / 60.f)
        return _impl->Sleep(std::min(maxSleep, MaxSleepVisible));
    changed.empty() ? _impl->screen->Wait() : _impl->screen->Show(changed);
    return 0;
}

} // namespace engine
