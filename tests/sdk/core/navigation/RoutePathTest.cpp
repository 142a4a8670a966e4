#include "sdk/core/navigation/RoutePath.h"
#include <gtest/gtest.h>

namespace sdk
{

TEST(RoutePathTest, PathIncludesItsParents)
{
    RoutePath home("home"), settings("settings", false, home), id("id", true, settings);
    EXPECT_EQ(home.Path(), "/home");
    EXPECT_EQ(settings.Path(), "/home/settings");
    EXPECT_EQ(settings.MainPath(), "/settings");
    EXPECT_EQ(RoutePath("id", true, home).Path(), "/home/:id");
    EXPECT_EQ(RoutePath("id", true).Path(), "/:id");
    EXPECT_EQ(id.PathWithParams("42", {{"a", "1"}, {"b", "2"}}), "/settings/42?a=1&b=2");
    EXPECT_EQ(home.PathWithParams(""), "/home");
    EXPECT_THROW(id.PathWithParams(""), std::invalid_argument);
}

TEST(RoutePathTest, ComparesAllParts)
{
    RoutePath home("home"), settings("settings", false, home);
    std::hash<RoutePath> hash;
    EXPECT_EQ(settings, RoutePath("settings", false, RoutePath("home")));
    EXPECT_EQ(hash(settings), hash(RoutePath("settings", false, RoutePath("home"))));
    EXPECT_NE(settings, RoutePath("settings"));
    EXPECT_NE(settings, RoutePath("settings", false, RoutePath("shop")));
    EXPECT_NE(settings, RoutePath("settings", true, home));
    EXPECT_FALSE(RoutePath("").IsValid());

    RoutePath anonymous = RoutePath::Anonymous();
    EXPECT_NE(anonymous, RoutePath::Anonymous());
    EXPECT_NE(anonymous, RoutePath(anonymous.Name()));
    EXPECT_EQ(anonymous.Name().size(), 36);
}

} // namespace sdk
