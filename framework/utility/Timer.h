#pragma once

#include "framework/core/UsingEngine.h"

// Timers in milliseconds of game time. They stop when `owner` is destroyed, so callbacks can capture `this`:
//     _blinking = Utility::Timer::SetInterval(*this, 500, [this] { Blink(); });
namespace game::Utility::Timer
{

Task SetTimeout(Object& owner, int milliseconds, std::function<void()> callback);

// Calls `callback` `loopTimes` times, then `complete`. With -1 it repeats until the task is stopped.
Task SetInterval(Object& owner, int milliseconds, std::function<void()> callback,
                 std::function<void()> complete = {}, int loopTimes = -1);

// Repeats `callback` until `totalMilliseconds` have passed, then calls `complete`. The last call is the
// first one at or after that time.
Task SetIntervalTime(Object& owner, int milliseconds, std::function<void()> callback, int totalMilliseconds,
                     std::function<void()> complete = {});

Task DelayFrame(Object& owner, int frame, std::function<void()> callback);

} // namespace game::Utility::Timer
