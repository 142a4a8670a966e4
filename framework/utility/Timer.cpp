/*
 * Implements timers as coroutines that wait, call back and, when repeating, loop. Each first
 * passes its callback through Checked, so the later calls need no test for an empty one;
 * `complete` is optional and tested where it is used. Waits start after the callback returns, so
 * intervals aren't corrected for drift.
 */
#include "framework/utility/Timer.h"

#include "engine/tasks/Clock.h"
#include "framework/core/LogKit.h"
#include <cmath>

namespace game::Utility
{

// Replaces an empty callback with a no-op and logs a warning. The timer runs all the same.
static std::function<void()> Checked(std::function<void()> callback)
{
    if (callback)
        return callback;
    LogKit::W("A timer has no callback");
    return [] {};
}

Task Timer::SetTimeout(Object&, int milliseconds, std::function<void()> callback)
{
    callback = Checked(std::move(callback));
    co_await Seconds(milliseconds / 1000.f);
    callback();
}

Task Timer::SetInterval(Object&, int milliseconds, std::function<void()> callback,
                        std::function<void()> complete, int loopTimes)
{
    callback = Checked(std::move(callback));
    int count = 0;
    do
    {
        co_await Seconds(milliseconds / 1000.f);
        callback();
        ++count;
    } while (loopTimes == -1 || count < loopTimes);
    if (complete)
        complete();
}

Task Timer::SetIntervalTime(Object&, int milliseconds, std::function<void()> callback, int totalMilliseconds,
                            std::function<void()> complete)
{
    callback = Checked(std::move(callback));
    double start = Clock::Game();
    do
    {
        co_await Seconds(milliseconds / 1000.f);
        // With an interval of 400 and a total of 1000, the calls come at about 400, 800 and 1200
        // ms, then `complete` follows. Rounding keeps 999.9996 ms from counting as less than 1000.
        callback();
    } while (std::lround((Clock::Game() - start) * 1000) < totalMilliseconds);
    if (complete)
        complete();
}

Task Timer::DelayFrame(Object&, int frame, std::function<void()> callback)
{
    callback = Checked(std::move(callback));
    // With `frame` 0 there is no wait before the callback.
    for (int passed = 0; passed < frame; ++passed)
        co_await NextFrame();
    callback();
}

} // namespace game::Utility
