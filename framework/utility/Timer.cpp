#include "framework/utility/Timer.h"

#include "engine/core/Clock.h"
#include <cmath>

namespace game::Utility
{

Task Timer::SetTimeout(Object&, int milliseconds, std::function<void()> callback)
{
    co_await Seconds(milliseconds / 1000.f);
    callback();
}

Task Timer::SetInterval(Object&, int milliseconds, std::function<void()> callback,
                        std::function<void()> complete, int loopTimes)
{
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
    double start = Clock::Game();
    do
    {
        co_await Seconds(milliseconds / 1000.f);
        callback();
    } while (std::lround((Clock::Game() - start) * 1000) < totalMilliseconds);
    if (complete)
        complete();
}

Task Timer::DelayFrame(Object&, int frame, std::function<void()> callback)
{
    for (int passed = 0; passed < frame; ++passed)
        co_await NextFrame();
    callback();
}

} // namespace game::Utility
