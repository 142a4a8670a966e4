#pragma once

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include <exception>
#include <string>

namespace engine
{

// Logs the exception that is being handled.
void LogCaught(const std::string& place);

// Runs a callback of the game. Logs its exceptions, so that the engine can go on.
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

// The log names the object and then `what`, which is the callback: "::OnStart".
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

// An exception that a task has thrown. It is rethrown in the tasks that wait for this one. If there are none
// by the end of the frame, it is logged.
class Failure
{
public:
    // Wraps the exception being handled. If it was rethrown, the log names the place that threw it first.
    static std::shared_ptr<Failure> Caught(const std::string& place);

    // Wraps the error given to Future::Fail. The log names the first task that doesn't catch it.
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
