#pragma once

#include "engine/core/Object.h"
#include <exception>
#include <string>

namespace engine
{

// Where something went wrong, for the log: "Home/Shop: game::Shop". Of services only the class.
std::string WhereIs(const Object& object);

// Logs the exception that is being handled.
void LogCaught(const std::string& place);

// Runs a piece of the game. What it throws is logged, and the engine goes on with the next.
template <class Action> void Guarded(const char* place, Action&& action)
{
    try
    {
        action();
    }
    catch (...)
    {
        LogCaught(place);
    }
}

// `what` follows the object's place in the log: "::OnStart".
template <class Action> void Guarded(const Object& object, const char* what, Action&& action)
{
    try
    {
        action();
    }
    catch (...)
    {
        LogCaught(WhereIs(object) + what);
    }
}

// An exception that a task has thrown. The tasks that wait for it throw it, too. If none has by the end of
// the frame, it is logged.
class Failure
{
public:
    // The exception that is being handled; one that only passes through keeps the place where it began.
    static std::shared_ptr<Failure> Caught(const std::string& place);

    // The error given to Later::Fail. The log names the first task that doesn't catch it.
    static std::shared_ptr<Failure> Handed(std::exception_ptr error);

    static void LogUnseen();

    ~Failure() { Log(); }
    [[noreturn]] void Throw();

private:
    static std::shared_ptr<Failure> Add(std::string place, std::exception_ptr thrown);
    void Log();

    std::string _place;
    std::exception_ptr _thrown;
    bool _seen = false;
};

} // namespace engine
