#include "framework/utility/PermisionKit.h"
#include "framework/core/UsingEngine.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

struct PermisionKitTest : testing::Test
{
    std::string said;

    void Ask(int apiLevel, bool granted)
    {
        said.clear();
        PermisionKit::phone = {[=] { return apiLevel; },
                               [=, this](const std::string& permission) {
                                   said += "has " + permission + ",";
                                   return granted;
                               },
                               [this](const std::string& permission) { said += "wants " + permission; }};
        PermisionKit::RequestPushNotifications();
        PermisionKit::phone = {};
    }
};

TEST_F(PermisionKitTest, AsksFromAndroid13On)
{
    Ask(32, false);
    EXPECT_EQ(said, "");
    Ask(33, true);
    EXPECT_EQ(said, "has android.permission.POST_NOTIFICATIONS,");
    Ask(33, false);
    EXPECT_EQ(said, "has android.permission.POST_NOTIFICATIONS,wants android.permission.POST_NOTIFICATIONS");
}

TEST_F(PermisionKitTest, DoesNothingOnOtherPlatforms)
{
    Player player;
    PermisionKit::RequestPushNotifications();
}

} // namespace game
