/*
 * Holds the exceptions of tasks until they are handled or logged. New failures are noted in a list
 * of weak references; Rethrow marks one as handled, while LogUnhandled and the destructor log
 * those that are not.
 */
#include "tasks/Failure.h"

namespace engine
{

void LogCurrentException(const std::string& place)
{
    try
    {
        // Needs an exception that is being handled: outside a catch block this would end the
        // program.
        throw;
    }
    catch (const std::exception& error)
    {
        Log::Exception(place + ": " + error.what());
    }
    catch (...)
    {
        Log::Exception(place + ": unknown exception");
    }
}

static std::vector<std::weak_ptr<Failure>>& Recent()
{
    // Never destroyed, so static objects can still use it while the program exits.
    static auto& recent = *new std::vector<std::weak_ptr<Failure>>;
    return recent;
}

std::shared_ptr<Failure> Failure::FromCurrentException(const std::string& place)
{
    for (const auto& recent : Recent())
        if (auto same = recent.lock(); same && same->_exception == std::current_exception())
        {
            // Rethrow had marked it as handled, but the waiting task let it out again.
            same->_isHandled = false;
            if (same->_place.empty())
                same->_place = place;
            return same;
        }
    return Add(place, std::current_exception());
}

std::shared_ptr<Failure> Failure::FromError(std::exception_ptr error)
{
    return Add("", std::move(error));
}

std::shared_ptr<Failure> Failure::Add(std::string place, std::exception_ptr thrown)
{
    auto failure = std::make_shared<Failure>();
    failure->_place = std::move(place);
    failure->_exception = std::move(thrown);
    Recent().push_back(failure);
    return failure;
}

void Failure::Rethrow()
{
    _isHandled = true;
    std::rethrow_exception(_exception);
}

void Failure::Log()
{
    // Marks it before logging, so the destructor doesn't log it a second time.
    if (std::exchange(_isHandled, true))
        return;
    try
    {
        std::rethrow_exception(_exception);
    }
    catch (...)
    {
        LogCurrentException(_place.empty() ? "a failed Future that nobody waits for" : _place);
    }
}

void Failure::LogUnhandled()
{
    for (const auto& recent : std::exchange(Recent(), {}))
        if (auto failure = recent.lock())
            failure->Log();
}

} // namespace engine
