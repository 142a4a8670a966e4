/*
 * Checks how a player gets a variant of a local test and keeps it. The first test restarts the
 * game with a given stored value and describes the outcome in one text; the second draws 200 times
 * for each list of weights and counts the first variant.
 */
#include "game/services/LocalAbLogic.h"

#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/player/reports/StatisticsRecords.h"

namespace game
{

struct LocalAbLogicTest : testing::Test
{
    GamePlayer player;

    // Returns the variant in use, the stored one and whether the newest record mentions the test.
    // The value is stored after the restart and before Init(), which reads it.
    std::string VariantOf(bool isNewPlayer, const std::string& stored)
    {
        player.Restart();
        player.Wait(0.5f);
        App::LocalStorage->SetData("LocalAb_kivo_ab_mode_test", stored);
        LocalAbLogic::Instance().Init(isNewPlayer);
        const bool isReported =
            StatisticsRecords::Instance().All().back().find("kivo_ab_mode_test") != std::string::npos;
        return LocalAbLogic::Instance().Get("kivo_ab_mode_test") + " " +
               App::LocalStorage->GetData("LocalAb_kivo_ab_mode_test", "") + (isReported ? " reported" : "");
    }
};

TEST_F(LocalAbLogicTest, VariantIsKept)
{
    EXPECT_EQ(VariantOf(true, ""), "endless endless reported");
    // An existing player without a stored variant plays journey, and nothing is stored or
    // reported.
    EXPECT_EQ(VariantOf(false, ""), "journey ");
    EXPECT_EQ(VariantOf(true, "journey"), "journey journey reported");
    EXPECT_EQ(VariantOf(false, "endless"), "endless endless reported");
    // A stored name that is no variant is replaced for a new player, but stays in the storage for
    // an existing one.
    EXPECT_EQ(VariantOf(true, "gone"), "endless endless reported");
    EXPECT_EQ(VariantOf(false, "gone"), "journey gone");
}

TEST_F(LocalAbLogicTest, VariantsFollowTheirWeights)
{
    player.Wait(0.5f);
    // Weights 1 and 3 let about 200 / 4 = 50 draws be "a". Lists that are empty, too short,
    // negative or all zero count as equal weights, about 100.
    for (const auto& [weights, least, most] : {std::tuple(std::vector<int>{1, 3}, 30, 70),
                                               {{1, 0}, 200, 200},
                                               {{}, 75, 125},
                                               {{-1, 2}, 75, 125},
                                               {{0, 0}, 75, 125},
                                               {{1}, 75, 125}})
    {
        int first = 0;
        for (int i = 0; i < 200; ++i)
        {
            LocalAbLogic logic;
            logic.Reg("test " + ToText(i), {"a", "b"}, weights);
            // The names repeat for the next list of weights, so a variant kept from the previous
            // one must be cleared.
            App::LocalStorage->SetData("LocalAb_test " + ToText(i), "");
            logic.Init(true);
            first += logic.Get("test " + ToText(i)) == "a";
        }
        EXPECT_GE(first, least) << weights.size();
        EXPECT_LE(first, most) << weights.size();
    }
}

} // namespace game
