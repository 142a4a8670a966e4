#pragma once

#include "engine/host/Log.h"
#include "engine/tree/Object.h"
#include <exception>
#include <string>

namespace engine
{

// Logs the exception that is being handled.
void LogCurrentException(const std::string& place);

// Runs a callback of the game. Logs its exceptions, so that the engine can go on.
template <class Action> void RunGuarded(const char* place, Action&& action)
{
    try
    {
        action();
    }
    catch (...)
    {
        LogCurrentException(place);
    }
}

// The log names the object and then `what`, which is the callback: "::OnStart".
template <class Action> void RunGuarded(const Object& object, const char* what, Action&& action)
{
    try
    {
        action();
    }
    catch (...)
    {
        LogCurrentException(DescribeObject(object) + what);
    }
}

// An exception that a task has thrown. It is rethrown in the tasks that wait for this one. If there are none
// by the end of the frame, it is logged.
class Failure
{
public:
    // Wraps the exception being handled. If it was rethrown, the log names the place that threw it first.
    static std::shared_ptr<Failure> FromCurrentException(const std::string& place);

    // Wraps the error given to Future::Fail. The log names the first task that doesn't catch it.
    static std::shared_ptr<Failure> FromError(std::exception_ptr error);

    static void LogUnhandled();

    ~Failure() { Log(); }
    [[noreturn]] void Rethrow();

private:
    static std::shared_ptr<Failure> Add(std::string place, std::exception_ptr thrown);
    void Log();

    std::string _place;
    std::exception_ptr _exception;
    bool _isHandled = false;
};

} // namespace engine
