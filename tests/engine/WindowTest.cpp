/*
 * Pushes hand-made SDL events into the queue and checks what the window turns them into: clicks on
 * a 200 unit button in the middle of the scene, key and focus signals, or a request to quit.
 * Nothing happens when an event is sent; PollEvents delivers the whole batch, and listeners append
 * to eventLog in that order. The later tests use the return value of Draw, the seconds it slept,
 * to check when the window may rest and what wakes it.
 */
#include "engine/host/Window.h"
#include "EngineTest.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/tasks/Threads.h"
#include <SDL2/SDL.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <thread>

namespace engine
{

// Uses an invisible window, so it runs on machines without a display.
struct WindowTest : EngineTest
{
    // Opened before the button is made, because members are initialized in this order.
    Window window = Open();
    Ref<Node> button = Scene::Root().Add("button");

    static Window Open()
    {
        Assets::AddFolder("sprites");
        // Has to be set before the window is made, since SDL picks its video driver when video
        // starts.
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT); // of earlier windows
        return Window("Test", "quarters", {270, 585}, {0, 0, 1});
    }

    WindowTest()
    {
        button->size = {200, 200};
        button->clicked.Connect(button, [](Pointer pointer) {
            eventLog += Format("{0} clicks at {1} {2},", pointer.id, pointer.at.x, pointer.at.y);
        });
    }

    static void Send(SDL_Event event) { SDL_PushEvent(&event); }

    static void Click(int x, int y)
    {
        Send({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = x, .y = y}});
        Send({.button = {.type = SDL_MOUSEBUTTONUP, .button = SDL_BUTTON_LEFT, .x = x, .y = y}});
    }
};

TEST_F(WindowTest, ForwardsMouseAndTouches)
{
    Click(135, 292);
    // The middle of 270 x 585 is 135, 292.5 and y points up in the scene: (155 - 135) * 4 = 80 and
    // (292.5 - 282) * 4 = 42.
    Click(155, 282); // a pixel is four units
    Click(200, 292); // misses the button
    EXPECT_TRUE(window.PollEvents());
    EXPECT_EQ(eventLog, "0 clicks at 0 2,0 clicks at 80 42,");
    eventLog.clear();
    // The second id does not fit in 32 bits; cut down to them, it would equal the first finger's.
    for (SDL_FingerID finger : {SDL_FingerID(0), SDL_FingerID(1) << 32}) // the mouse is pointer 0
        for (Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP})
            Send({.tfinger = {.type = type, .fingerId = finger, .x = 0.5f, .y = 0.5f}});
    window.PollEvents();
    EXPECT_EQ(eventLog, "1 clicks at 0 0,2 clicks at 0 0,");
}

TEST_F(WindowTest, HidingTheWindowReleasesPointers)
{
    Send({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 135, .y = 292}});
    // Leaves the button while pressed: (200 - 135) * 4 = 260 units, beyond its half width of 100.
    Send({.motion = {.type = SDL_MOUSEMOTION, .x = 200, .y = 292}});
    window.PollEvents();
    EXPECT_TRUE(Scene::IsPointerDown());
    Send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
    window.PollEvents();
    EXPECT_FALSE(Scene::IsPointerDown());
    Send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}});
    Click(135, 292);
    window.PollEvents();
    // Only the click after restoring counts; the press that was cut off gives none.
    EXPECT_EQ(eventLog, "0 clicks at 0 2,");
}

TEST_F(WindowTest, PhoneScreenIsCentered)
{
    ThisDevice().pixels = {1080, 1170}; // uses the middle half of the window
    player.Wait(0.1f);
    Scene::PointerPressed().Connect(
        button, [](Pointer pointer) { eventLog += ToText(std::lround(pointer.at.y)) + ","; });
    // At a quarter of its size the picture is about 292 rows high and starts near row 146. Row 147
    // is thus about 4 units below the top edge at 1170 / 2 = 585.
    Click(0, 147);
    Click(0, 145); // outside the game's picture
    window.PollEvents();
    EXPECT_EQ(eventLog, "581,");
}

TEST_F(WindowTest, ForwardsKeysAndWindowEvents)
{
    button->backKey.Connect(button, [] { eventLog += "back,"; });
    ThisDevice().paused.Connect(button, [](bool paused) { eventLog += paused ? "paused," : "goes on,"; });
    ThisDevice().focused.Connect(button,
                                 [](bool focused) { eventLog += focused ? "focused," : "unfocused,"; });
    Send({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_ESCAPE}}});
    for (Uint8 event : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_HIDDEN, SDL_WINDOWEVENT_MINIMIZED,
                        SDL_WINDOWEVENT_SHOWN, SDL_WINDOWEVENT_FOCUS_GAINED})
        Send({.window = {.type = SDL_WINDOWEVENT, .event = event}});
    EXPECT_TRUE(window.PollEvents());
    // Hiding and minimizing follow each other but give a single pause, and being shown is enough
    // to end it.
    EXPECT_EQ(eventLog, "goes on,focused,back,unfocused,paused,goes on,focused,");
    Send({.type = SDL_QUIT});
    EXPECT_FALSE(window.PollEvents());
}

TEST_F(WindowTest, DrawWaitsForTheDisplay)
{
    // Drawn before the clock starts, because any one-time work would lengthen the measured time
    // and could hide a missing wait.
    window.Draw(0);
    Uint64 start = SDL_GetTicks64();
    for (int i = 0; i < 12; ++i)
        window.Draw(0);
    EXPECT_GE(SDL_GetTicks64() - start, 150); // 12 frames of 16 ms, the first of which may have begun
}

struct RestTest : WindowTest
{
    // Draw returns 0 for a frame it did not sleep in, so this goes on until the first sleep. A
    // result of 0 means that 100 frames passed without one.
    float Rest(float calm) // how long Draw sleeps once nothing has changed for a while
    {
        for (int frame = 0; frame < 100; ++frame)
        {
            window.PollEvents();
            if (float rested = window.Draw(calm); rested > 0)
                return rested;
        }
        return 0;
    }
};

TEST_F(RestTest, UnchangedWindowSleepsUntilTheNextTimer)
{
    Task wait = Seconds(0.05f);
    EXPECT_FLOAT_EQ(Scene::SecondsToNextTimer(), 0.05f);
    EXPECT_GT(Rest(Scene::SecondsToNextTimer()), 0.045f); // SDL counts in whole milliseconds
    button->text = "now";
    // The new text has to be drawn, so there is no sleep although a whole second is allowed.
    EXPECT_EQ(window.Draw(1), 0);
    ThisDevice().paused.Set(true);
    player.Wait(0.01f);
    EXPECT_GT(Scene::SecondsToNextTimer(), 1); // game time stands still
}

// A signal handler blocks the sleeping thread, as a stop of the process does.
TEST_F(RestTest, TimeInWhichTheProcessWasStoppedDoesNotCount)
{
    using namespace std::chrono_literals;
    // Brings the window to rest first, so that the Draw below sleeps at once.
    Rest(0.05f);
    std::signal(SIGUSR1, [](int) { std::this_thread::sleep_for(200ms); });
    // pthread_self is evaluated here, on the main thread, so the signal hits the thread that
    // sleeps in Draw and not the new one.
    std::thread stop([sleeper = pthread_self()] {
        std::this_thread::sleep_for(10ms);
        pthread_kill(sleeper, SIGUSR1);
    });
    // The handler starts after about 10 ms and holds the thread for 200 ms, yet no more than the
    // 50 ms asked for are reported.
    EXPECT_LE(window.Draw(0.05f), 0.05f);
    stop.join();
}

TEST_F(RestTest, PostToMainWakesAHiddenWindow)
{
    Send({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_HIDDEN}});
    window.PollEvents();
    EXPECT_GT(window.Draw(0.3f), 0.25f);
    auto sleep = [this] {
        // Joined before Draw begins, so the wake-up is already waiting and must not get lost.
        std::thread([] { PostToMain([] {}); }).join();
        return window.Draw(10); // takes a second, unless PostToMain ends it early
    };
    EXPECT_LT(std::min({sleep(), sleep(), sleep()}), 0.8f) << "a busy machine may hold up one of them";
}

} // namespace engine
