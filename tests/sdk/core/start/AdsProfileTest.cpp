#include "sdk/core/start/AdsProfile.h"

#include <gtest/gtest.h>

namespace sdk
{

TEST(AdsProfileTest, SkipsBiddersWithoutAnId)
{
    const AdsProfile profile = AdsProfile().SetClientBidderProfiles({{.Id = " "}, {.Id = "a"}});
    ASSERT_EQ(profile.ClientBidderProfiles.size(), 1);
    EXPECT_EQ(profile.ClientBidderProfiles[0].Id, "a");
}

} // namespace sdk
