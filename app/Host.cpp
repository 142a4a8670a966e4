/*
 * Drives the game frame by frame: Frame checks for a reason to quit, advances the scene, then
 * draws if there is a window. Start adds the first scene and runs one frame itself. Restart tears
 * down what Open and Start built and calls both again.
 */
#include "app/Host.h"

#include "app/Options.h"
#include "engine/audio/AudioDevice.h"
#include "engine/host/Window.h"
#include "engine/tasks/Clock.h"
#include "engine/tree/Scene.h"
#include "phone/RegisterServices.h"
#include "sdk/core/start/LaunchArgsService.h"
#include <algorithm>
#include <csignal>

namespace app
{

using namespace engine;

static volatile std::sig_atomic_t isQuitRequested = false;

static std::unique_ptr<Window> OpenWindow(Vec2 screen)
{
    constexpr float Height = 1170;
    constexpr Color Background{0x0B / 255.f, 0x36 / 255.f, 0x40 / 255.f};
    return std::make_unique<Window>("Pondlight", "app_icon", screen * (Height / screen.y), Background);
}

Host::Host(const Options& options) : _options(options)
{
    Open();
    // The handler only sets a flag; the next Frame turns it into Quit.
    for (int signal : {SIGINT, SIGTERM})
        std::signal(signal, [](int) { isQuitRequested = true; });
}

Host::~Host() = default;

void Host::Open()
{
    if (_options.headless)
        return;
    _window = OpenWindow(_options.screen);
    _audioDevice = std::make_unique<AudioDevice>();
}

void Host::Start()
{
    sdk::LaunchArgsService::Bundle() = _options.launchArgs;
    phone::RegisterServices();
    Scene::Root().AddTemplate("FirstScene");
    Frame();
}

void Host::Restart()
{
    _audioDevice = nullptr;
    _window = nullptr;
    // Taken before Scene::End and set again after it, so simulated time goes on from the same
    // moment.
    const long long now = Clock::UnixMs();
    Scene::End();
    if (_options.HasOwnClock())
        Clock::SetUnixMs(now);
    Open();
    Start();
}

float Host::FrameDelta()
{
    constexpr float Longest = 0.1f; // seconds: a stalled game continues where it was, without a jump
    auto now = std::chrono::steady_clock::now();
    std::chrono::duration<float> passed = now - std::exchange(_last, now);
    // Time slept on purpose is no stall: after a sleep of 2 s, 2.05 s count in full, but without
    // one they count as 0.1 s.
    return std::min(passed.count(), Longest + _sleptSeconds);
}

float Host::Frame()
{
    if (isQuitRequested || (_window && !_window->PollEvents()))
        throw Quit();
    float seconds = _options.speed * (_window ? FrameDelta() : 1 / 60.f);
    Scene::Frame(seconds);
    // The timer counts game seconds, the window real ones: at speed 2, a timer 4 s ahead is due in
    // 2 s.
    if (_window)
        _sleptSeconds = _window->Draw(Scene::SecondsToNextTimer() / _options.speed);
    return seconds;
}

} // namespace app
