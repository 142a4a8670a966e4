#pragma once

#include "framework/core/Names.h"

// Timers in milliseconds of game time. They belong to `owner` and end with it, so `this` is safe in them:
//     _blinking = Utility::Timer::SetInterval(*this, 500, [this] { Blink(); });
namespace game::Utility::Timer
{

Task SetTimeout(Object& owner, int milliseconds, std::function<void()> callback);

// -1 goes on until it is stopped.
Task SetInterval(Object& owner, int milliseconds, std::function<void()> callback,
                 std::function<void()> complete = {}, int loopTimes = -1);

// The last callback comes when the total time is over, or at the first beat after that.
Task SetIntervalTime(Object& owner, int milliseconds, std::function<void()> callback, int totalMilliseconds,
                     std::function<void()> complete = {});

Task DelayFrame(Object& owner, int frame, std::function<void()> callback);

} // namespace game::Utility::Timer
