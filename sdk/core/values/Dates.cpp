/*
 * Turns a time into a sortable number for its UTC day, and refuses an interval that ends before it
 * begins.
 */
#include "sdk/core/values/Dates.h"

#include <stdexcept>

namespace sdk
{

int DateTimeUtils::yyyyMMddUtcNum(long long time)
{
    const std::tm day = engine::Clock::Utc(time);
    return (day.tm_year + 1900) * 10'000 + (day.tm_mon + 1) * 100 + day.tm_mday;
}

DateTimeSpan::DateTimeSpan(long long begin, long long end) : Begin(begin), End(end)
{
    // Equal times pass, so an interval can be empty.
    if (end < begin)
        throw std::invalid_argument("Start time must be before end time");
}

} // namespace sdk
