#pragma once

#include "engine/core/Clock.h"

// Times are Unix milliseconds.
namespace sdk
{

namespace DateTimeUtils
{
int yyyyMMddUtcNum(long long time = engine::Clock::UnixMs()); // 20240531
}

// From one moment to another; throws when it would end before it begins.
class DateTimeSpan
{
public:
    DateTimeSpan(long long begin, long long end);

    const long long Begin, End;

    long long Duration() const { return End - Begin; }
    long long Remaining() const { return End - engine::Clock::UnixMs(); } // below 0: it is over
    bool IsExpired() const { return Remaining() < 0; }
};

} // namespace sdk
