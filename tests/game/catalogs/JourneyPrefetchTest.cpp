/*
 * Checks how JourneyPrefetch reads levels ahead, with a fake disk whose answers succeed, fail or
 * never come. The prefetch calls the fixture's loader, which notes the level number in read before
 * it answers, so the tests judge the prefetch by the numbers read and by the levels that can be
 * taken. Time passes in player.Wait, which lets refills and retries run.
 */
#include "game/catalogs/JourneyPrefetch.h"

#include "kit/Player.h"
#include <gtest/gtest.h>
#include <numeric>

namespace game
{
namespace
{

using namespace engine;

struct JourneyPrefetchTest : testing::Test
{
    enum class Disk { Works, IsBroken, IsSlow };

    Player player;
    Disk disk = Disk::Works;
    std::vector<int> read; // levels read so far, in order
    // Its loader uses disk and read, so it is declared after them: they exist before it and
    // outlive it.
    JourneyPrefetch prefetch{[this](int level) {
        read.push_back(level);
        Future<JourneyPrefetch::Level> answer;
        if (disk != Disk::IsSlow)
            answer(disk == Disk::Works ? std::make_shared<JourneyLevelData>() : nullptr);
        return answer;
    }};

    static std::vector<int> Range(int first, int last)
    {
        std::vector<int> numbers(size_t(last - first + 1));
        std::iota(numbers.begin(), numbers.end(), first);
        return numbers;
    }
};

TEST_F(JourneyPrefetchTest, LoadsThirtyLevelsAndRefillsAfterTwenty)
{
    prefetch.PrefetchNextLevelData(0);
    prefetch.PrefetchNextLevelData(10);
    player.Wait(1);
    EXPECT_EQ(read, Range(11, 40));
    EXPECT_FALSE(prefetch.TakePrefetchedLevelData(10));
    for (int level = 11; level <= 29; ++level)
    {
        EXPECT_TRUE(prefetch.TakePrefetchedLevelData(level)) << level;
        EXPECT_FALSE(prefetch.TakePrefetchedLevelData(level)) << level;
        prefetch.PrefetchNextLevelData(level);
        player.Wait(1);
    }
    EXPECT_EQ(read.size(), 30u);
    // The twentieth level taken, 30, starts the refill by itself: nothing asks for more here, yet
    // 41 to 60 are read.
    EXPECT_TRUE(prefetch.TakePrefetchedLevelData(30));
    player.Wait(1);
    EXPECT_EQ(read, Range(11, 60));

    prefetch.ClearPrefetchedLevelData();
    EXPECT_FALSE(prefetch.TakePrefetchedLevelData(31));
}

TEST_F(JourneyPrefetchTest, ALevelThatFailsIsTriedSixTimesAMinute)
{
    disk = Disk::IsBroken;
    prefetch.PrefetchNextLevelData(1);
    player.Wait(14);
    // Parentheses matter here: this is level 2 five times, not the list 5, 2.
    EXPECT_EQ(read, std::vector(5, 2));
    player.Wait(60);
    EXPECT_EQ(read, std::vector(6, 2));
    disk = Disk::Works;
    player.Wait(2);
    EXPECT_EQ(read.size(), 6u + 30u);
}

TEST_F(JourneyPrefetchTest, CancelsOnlyTheLevelThatIsNeededNow)
{
    disk = Disk::IsSlow;
    prefetch.PrefetchNextLevelData(1);
    // Level 3 isn't the one being read, so the reading of level 2 goes on and the repeated request
    // doesn't start it again.
    prefetch.CancelPrefetchIfResolvingLevel(3);
    prefetch.PrefetchNextLevelData(1);
    EXPECT_EQ(read, std::vector{2}) << "it goes on";
    prefetch.CancelPrefetchIfResolvingLevel(2);
    disk = Disk::Works;
    prefetch.PrefetchNextLevelData(2);
    player.Wait(1);
    EXPECT_EQ(read.size(), 1u + 30u);
    EXPECT_TRUE(prefetch.TakePrefetchedLevelData(3));
}

} // namespace
} // namespace game
