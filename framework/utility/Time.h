#pragma once

#include <ctime>
#include <string>

// The date. Time stamps are whole seconds since 1970-01-01 00:00 UTC.
namespace game::Utility::Time
{

std::tm Now(); // where the player is
long long GetTimestamp();
long long GetTimestamp(const std::tm& dateTime); // of a date in UTC
std::tm GetDateTime(long long timeStamp);        // in UTC

std::string ToString(int seconds); // a duration: 1天1小时1分钟1秒, without the parts that are 0

} // namespace game::Utility::Time
