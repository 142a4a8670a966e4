#pragma once

#include <chrono>
#include <memory>

namespace engine
{
class Speaker;
class Window;
} // namespace engine

namespace app
{

struct Options;

// Thrown when the program shall end: by the player, the system or a script.
struct Quit
{
};

// Lets frames pass: in a window as time does, without one as fast as the machine can.
class Host
{
public:
    explicit Host(const Options& options);
    ~Host();

    // One frame. Gives its length in seconds.
    float Frame();

    void Start();   // the game
    void Restart(); // kills it where it is, and starts it again with what it has saved

private:
    void Open();
    float SecondsSinceLast();

    const Options& _options;
    std::unique_ptr<engine::Window> _window;
    std::unique_ptr<engine::Speaker> _speaker;
    const float _speed;
    float _rested = 0; // seconds that the window has waited on purpose
    std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
};

} // namespace app
