#pragma once

#include <ctime>
#include <string>

// Dates and durations. Timestamps are Unix time in whole seconds.
namespace game::Utility::Time
{

std::tm Now(); // local time
long long GetTimestamp();
long long GetTimestamp(const std::tm& dateTime); // `dateTime` is in UTC
std::tm GetDateTime(long long timeStamp);        // in UTC

std::string ToString(int seconds); // duration as "1天1小时1分钟1秒", without the parts that are 0

} // namespace game::Utility::Time
