#pragma once

#include <chrono>
#include <memory>

namespace engine
{
class AudioDevice;
class Window;
} // namespace engine

namespace app
{

struct Options;

// Thrown to end the program: the window was closed, SIGINT or SIGTERM arrived, or a script said "quit".
struct Quit
{
};

// Runs the main loop, and owns the window and the audio output. With a window, frames follow real time; a
// headless run steps through frames of 1/60 s as fast as it can.
class Host
{
public:
    explicit Host(const Options& options);
    ~Host();

    // Runs one frame. Returns its length in seconds, which includes the --speed factor. Throws Quit.
    float Frame();

    void Start();   // registers the SDK's platform services and opens the first scene
    void Restart(); // as if the process was killed and started again: only saved data survives

private:
    void Open();
    float FrameDelta();

    const Options& _options;
    std::unique_ptr<engine::Window> _window;
    std::unique_ptr<engine::AudioDevice> _audioDevice;
    float _sleptSeconds = 0; // seconds that the last Window::Draw slept because nothing had changed
    std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
};

} // namespace app
