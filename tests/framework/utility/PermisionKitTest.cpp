#include "framework/utility/PermisionKit.h"
#include "framework/core/UsingEngine.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

struct PermisionKitTest : testing::Test
{
    std::string eventLog;

    void Ask(int apiLevel, bool granted)
    {
        eventLog.clear();
        PermisionKit::phone = {[=] { return apiLevel; },
                               [=, this](const std::string& permission) {
                                   eventLog += "has " + permission + ",";
                                   return granted;
                               },
                               [this](const std::string& permission) { eventLog += "wants " + permission; }};
        PermisionKit::RequestPushNotifications();
        PermisionKit::phone = {};
    }
};

TEST_F(PermisionKitTest, AsksFromAndroid13On)
{
    Ask(32, false);
    EXPECT_EQ(eventLog, "");
    Ask(33, true);
    EXPECT_EQ(eventLog, "has android.permission.POST_NOTIFICATIONS,");
    Ask(33, false);
    EXPECT_EQ(eventLog,
              "has android.permission.POST_NOTIFICATIONS,wants android.permission.POST_NOTIFICATIONS");
}

TEST_F(PermisionKitTest, DoesNothingOnOtherPlatforms)
{
    Player player;
    PermisionKit::RequestPushNotifications();
}

} // namespace game
