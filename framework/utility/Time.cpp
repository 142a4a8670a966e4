/*
 * Converts between Unix timestamps and calendar dates, and writes durations with Chinese units.
 * The engine clock counts milliseconds, hence the factor 1000. Now is local time but GetTimestamp
 * reads its argument as UTC, so combining them shifts the result by the zone's offset.
 */
#include "framework/utility/Time.h"

#include "engine/tasks/Clock.h"

namespace game::Utility
{

std::tm Time::Now()
{
    return engine::Clock::Local(engine::Clock::UnixMs());
}

long long Time::GetTimestamp()
{
    return engine::Clock::UnixMs() / 1000;
}

long long Time::GetTimestamp(const std::tm& dateTime)
{
    std::tm copy = dateTime; // timegm normalizes its argument
    return timegm(&copy);
}

std::tm Time::GetDateTime(long long timeStamp)
{
    return engine::Clock::Utc(timeStamp * 1000);
}

std::string Time::ToString(int seconds)
{
    // 3605 seconds give "1小时5秒"; 0 gives an empty string.
    const std::pair<int, const char*> parts[]{{seconds / 86400, "天"},
                                              {seconds / 3600 % 24, "小时"},
                                              {seconds / 60 % 60, "分钟"},
                                              {seconds % 60, "秒"}};
    std::string text;
    for (auto [count, unit] : parts)
        if (count != 0)
            text += std::to_string(count) + unit;
    return text;
}

} // namespace game::Utility
