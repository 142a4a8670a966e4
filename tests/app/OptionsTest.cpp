#include "app/Options.h"
#include <gtest/gtest.h>

namespace app
{

TEST(OptionsTest, ParsesDeviceOptions)
{
    Options options = ParseOptions({"--screen", "1536x2048", "--safe-area", "90,60", "--dpi", "264.5",
                                    "--lang", "zh-Hant", "--seed", "4294967295", "--headless"});
    EXPECT_EQ(options.screen, (engine::Vec2{1536, 2048}));
    EXPECT_EQ(options.safeArea, (engine::Edges{.bottom = 60, .top = 90}));
    EXPECT_EQ(options.dpi, 264.5f);
    EXPECT_EQ(options.language, "zh-Hant");
    EXPECT_EQ(options.seed, 4294967295u);
    EXPECT_TRUE(options.headless);
}

TEST(OptionsTest, PassesKivoArgumentsToTheSdk)
{
    std::map<std::string, std::string> expected{{"kivo_debug", "true"}, {"kivo_address", "a=b"}};
    EXPECT_EQ(ParseOptions({"--kivo_debug=true", "--headless", "--kivo_address=a=b"}).launchArgs, expected);
    EXPECT_THROW(ParseOptions({"--kivo_debug"}), std::invalid_argument);
}

TEST(OptionsTest, TimeIsLocalUnlessMarkedAsUtc)
{
    setenv("TZ", "EST5EDT,M3.2.0,M11.1.0", true); // UTC-5, in summer UTC-4
    EXPECT_EQ(ParseOptions({"--time", "2024-05-31T18:30Z"}).unixMs, 1717180200000);
    EXPECT_EQ(ParseOptions({"--time", "2024-05-31T18:30"}).unixMs, 1717180200000 + 4 * 3600'000);
    EXPECT_EQ(ParseOptions({"--time", "2024-01-01"}).unixMs, 1704067200000 + 5 * 3600'000);
}

} // namespace app
