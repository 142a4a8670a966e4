/*
 * Checks that a page is created before the navigator tells its followers the previous and current
 * paths.
 */
#include "Page.h"

namespace sdk
{

using NavigatorTest = PageTest;

TEST_F(NavigatorTest, TellsPagesAndFollowersInOrder)
{
    Navigator::Instance().ObservableRouting().Calls(Ref<Page>(Open("home")), [](const Routing& routing) {
        said += routing.previous.Path() + ">" + routing.current.Path() + " ";
    });
    EXPECT_EQ(said, "home+ />/home ");
}

} // namespace sdk
