#include "framework/utility/Time.h"
#include "engine/tasks/Clock.h"
#include <gtest/gtest.h>

namespace game
{

using namespace Utility;

TEST(TimeTest, ConvertsTimestampsAndDates)
{
    std::tm start = Time::GetDateTime(0);
    EXPECT_EQ(start.tm_year, 70);
    EXPECT_EQ(start.tm_yday, 0);
    EXPECT_EQ(start.tm_hour, 0);
    for (long long stamp : {-1LL, 951'782'400LL, 2'147'483'648LL})
        EXPECT_EQ(Time::GetTimestamp(Time::GetDateTime(stamp)), stamp);
}

TEST(TimeTest, NowIsLocalTime)
{
    engine::Clock::SetUnixMs(951'782'400'999);
    EXPECT_EQ(Time::GetTimestamp(), 951'782'400);
    std::tm now = Time::Now(), expected = engine::Clock::Local(951'782'400'999);
    EXPECT_EQ(std::mktime(&now), std::mktime(&expected));
}

TEST(TimeTest, DurationsOmitZeroParts)
{
    EXPECT_EQ(Time::ToString(0), "");
    EXPECT_EQ(Time::ToString(3725), "1小时2分钟5秒");
    EXPECT_EQ(Time::ToString(90061), "1天1小时1分钟1秒");
    EXPECT_EQ(Time::ToString(86400), "1天");
}

} // namespace game
