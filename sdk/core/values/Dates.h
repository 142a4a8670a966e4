#pragma once

#include "engine/tasks/Clock.h"

// Times are Unix milliseconds.
namespace sdk
{

namespace DateTimeUtils
{
int yyyyMMddUtcNum(long long time = engine::Clock::UnixMs()); // 20240531
}

// A time interval. Throws std::invalid_argument if it ends before it begins.
class DateTimeSpan
{
public:
    DateTimeSpan(long long begin, long long end);

    const long long Begin, End;

    long long Duration() const { return End - Begin; }
    long long Remaining() const { return End - engine::Clock::UnixMs(); } // negative when expired
    bool IsExpired() const { return Remaining() < 0; }
};

} // namespace sdk
