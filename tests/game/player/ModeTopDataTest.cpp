/*
 * Checks how the best scores of a day, week, month, year and of all time are saved to a file and
 * dropped when their period ends. The fixture points the device to a temporary folder, and the
 * tests move the clock between loads, each of which builds new data from the file. The last tests
 * damage the file or block its path to see what survives.
 */
#include "game/player/ModeTopData.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Clock.h"
#include "framework/utility/Time.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace game
{
namespace
{

using enum EModeScoreType;

struct ModeTopDataTest : testing::Test
{
    Player player;
    TemporaryFolder folder;

    ModeTopDataTest()
    {
        ThisDevice().dataFolder = folder.path;
        SetTime("2026-12-23 12:00");
    }
    // The members are destroyed after this body, so the device stops using the folder while its
    // object still exists. TZ belongs to the whole process and would reach later tests.
    ~ModeTopDataTest() { ThisDevice().dataFolder.clear(), unsetenv("TZ"); }

    // Sets the clock to a time in UTC, and the player's time zone.
    static void SetTime(const std::string& time, const char* zone = "UTC")
    {
        setenv("TZ", zone, 1);
        std::tm date{};
        // strptime fills only the fields in its format, so the seconds keep their zero. A failure
        // leaves this function, but not the test that called it.
        ASSERT_TRUE(strptime(time.c_str(), "%Y-%m-%d %H:%M", &date));
        Clock::SetUnixMs(1000 * Utility::Time::GetTimestamp(date));
    }

    static ModeTopData Load() { return ModeTopData(ENumGameMode::Easy); }

    // The initials of the periods that still have a best score: day, week, month, year.
    static std::string Kept()
    {
        ModeTopData top = Load();
        std::string kept;
        for (auto [type, letter] : {std::pair{Daily, 'd'}, {Weekly, 'w'}, {Monthly, 'm'}, {Yearly, 'y'}})
            if (top.ScoreOf(type) > 0)
                kept += letter;
        EXPECT_GT(top.allTimeTopScore, 0);
        return kept;
    }
};

TEST_F(ModeTopDataTest, RecordCountsForTheLongestPeriodThatItBeats)
{
    ModeTopData top = Load();
    EXPECT_EQ(top.NextRecordToBeat(), AllTime);
    top.daily.topScore = 50, top.weekly.topScore = top.monthly.topScore = 80;
    top.yearly.topScore = 120, top.allTimeTopScore = 200;
    EXPECT_EQ(top.NextRecordToBeat(), Daily);
    top.daily.topScore = 0; // a new day
    // A period at 0 has no record to beat and is skipped, which leaves 80 as the lowest score.
    EXPECT_EQ(top.NextRecordToBeat(), Monthly) << "the longest of several with the same score";
    // The scores build on each other. 50 beats only the empty day, the same 50 again beats
    // nothing, and 90 beats the 80 of week and month, of which the longer one is reported.
    for (auto [score, type] :
         {std::pair{50, Daily}, {50, None}, {90, Monthly}, {90, None}, {150, Yearly}, {250, AllTime}})
        EXPECT_EQ(top.CheckIsTopScore(score), type) << score;
    EXPECT_EQ(Load().daily.topScore, 250);
}

TEST_F(ModeTopDataTest, ScoresAreResetWhenTheirPeriodIsOver)
{
    struct Case
    {
        const char *scoredAt, *loadedAt, *kept;
    };
    // 31 December 2026 is a Thursday and 1 January a Friday of the same week, but the weekly score
    // goes, too: a new year ends all periods.
    for (const Case& test : {
             Case{"2026-12-23 00:00", "2026-12-23 23:59", "dwmy"},
             {"2026-12-23 23:59", "2026-12-24 00:00", "wmy"},
             {"2026-12-20 12:00", "2026-12-21 12:00", "my"}, // Monday
             {"2026-12-31 12:00", "2027-01-01 12:00", ""},
             {"2027-01-01 12:00", "2027-01-03 12:00", "wmy"}, // still in week 53
             {"2027-01-01 12:00", "2027-01-04 12:00", "my"},
             {"2027-01-02 12:00", "2027-07-14 12:00", "y"},
             {"2027-01-02 12:00", "2027-12-29 12:00", "y"},
             {"2026-12-23 12:00", "2027-12-23 12:00", ""},
             // The clock was ahead and has been corrected.
             {"2026-12-21 12:00", "2026-12-20 12:00", "dwmy"},
             {"2027-01-01 12:00", "2026-12-31 12:00", "dwmy"},
             {"2027-12-23 12:00", "2026-12-23 12:00", "dwmy"},
         })
    {
        SetTime(test.scoredAt);
        // All cases share one folder, so the scores of the previous case have to go.
        Load().DeleteSaveFile();
        Load().CheckIsTopScore(7);
        SetTime(test.loadedAt);
        EXPECT_EQ(Kept(), test.kept) << test.scoredAt << " to " << test.loadedAt;
    }
}

TEST_F(ModeTopDataTest, ScoresSurviveAClockThatWasBehind)
{
    Load().CheckIsTopScore(7);
    SetTime("2020-01-01 12:00");
    // This score must not move the saved periods back to 2020, or the return to 2026 would look
    // like a new year and drop them.
    Load().CheckIsTopScore(5);
    SetTime("2026-12-23 13:00");
    EXPECT_EQ(Kept(), "dwmy");
}

// Periods end in local time: on a Sunday evening in America it is already Monday in UTC.
TEST_F(ModeTopDataTest, PeriodsEndInLocalTime)
{
    // POSIX zone strings count the hours west of UTC, so this is UTC-8. Here it is 07:00 on Sunday
    // the 20th, and at the next time 19:00 of the same day.
    SetTime("2026-12-20 15:00", "<-08>8");
    Load().CheckIsTopScore(653);
    SetTime("2026-12-21 03:00", "<-08>8");
    ModeTopData top = Load();
    EXPECT_EQ(top.ScoreOf(Daily), 653);
    EXPECT_EQ(top.ScoreOf(Weekly), 653);
    EXPECT_EQ(top.CheckIsTopScore(71), None);
}

TEST_F(ModeTopDataTest, WeekAcrossTwoMonthsKeepsItsOwnScore)
{
    SetTime("2026-03-31 12:00");
    Load().CheckIsTopScore(500);
    SetTime("2026-04-01 12:00");
    ModeTopData top = Load();
    EXPECT_EQ(top.ScoreOf(Weekly), 500);
    EXPECT_EQ(top.ScoreOf(Monthly), 0);
    // 71 beats the new day and the new month, but not the 500 of the week.
    EXPECT_EQ(top.CheckIsTopScore(71), Monthly);
    EXPECT_EQ(top.ScoreOf(Weekly), 500);
    EXPECT_EQ(top.NextRecordToBeat(), Monthly);
}

TEST_F(ModeTopDataTest, NextDayStartsNormallyAfterAWrongClock)
{
    SetTime("2027-12-23 12:00");
    Load().CheckIsTopScore(7);
    SetTime("2026-12-23 12:00");
    // Scoring has to store the corrected date. With 2027 still in the file, the next day would
    // look like a clock that was set back, and the daily score would stay.
    Load().CheckIsTopScore(8);
    SetTime("2026-12-24 12:00");
    EXPECT_EQ(Kept(), "wmy");
}

TEST_F(ModeTopDataTest, NewTimeZoneKeepsTheDailyScore)
{
    SetTime("2026-12-22 19:00", "<+13>-13"); // local time: the 23rd, morning
    Load().CheckIsTopScore(7);
    SetTime("2026-12-23 05:00", "<-10>10"); // local time: the 22nd, evening
    EXPECT_EQ(Kept(), "dwmy");
    SetTime("2026-12-24 11:00", "<-10>10");
    EXPECT_EQ(Kept(), "wmy");
}

TEST_F(ModeTopDataTest, FileWithoutScoresIsBackedUp)
{
    const std::string file = folder.path + "/EasyModeTopData.json";
    Files::Write(file, R"({"_Coin": 400})");
    Load();
    Files::Remove(file);
    // A directory can't be read as a file. It has to be moved away as well, or the 7 could not be
    // saved under this name.
    std::filesystem::create_directory(file);
    Load().CheckIsTopScore(7);
    EXPECT_EQ(Load().allTimeTopScore, 7);
    EXPECT_EQ(player.Errors().size(), 2u);
    EXPECT_TRUE(Files::Exists(file + ".unreadable"));
    EXPECT_TRUE(Files::Exists(file + ".unreadable2"));
}

TEST_F(ModeTopDataTest, FailedSaveIsRetriedWithTheNextScore)
{
    const std::string file = folder.path + "/EasyModeTopData.json";
    std::filesystem::create_directory(file + ".new"); // writing fails, as on a full disk
    ModeTopData top = Load();
    top.CheckIsTopScore(7);
    EXPECT_FALSE(player.Errors().empty());
    std::filesystem::remove(file + ".new");
    // 5 is no record, but it triggers another save, which writes the 7.
    top.CheckIsTopScore(5);
    EXPECT_EQ(Load().allTimeTopScore, 7);
}

TEST_F(ModeTopDataTest, ValidFieldsOfADamagedFileAreKept)
{
    std::string file = folder.path + "/EasyModeTopData.json";
    Files::Write(file, R"({"daily": {"topScore": "many"}, "allTimeTopScore": "464"})");
    // The first load has to leave a readable file, as the second one must not add an error.
    for (const char* start : {"first", "second"})
        EXPECT_EQ(Load().allTimeTopScore, 464) << start;
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_TRUE(Files::Exists(file + ".unreadable"));
}

TEST_F(ModeTopDataTest, StartOfATruncatedFileIsKept)
{
    Load().CheckIsTopScore(7);
    std::string file = folder.path + "/EasyModeTopData.json", text = *Files::Read(file);
    // The cut removes the all-time score, yet Kept expects one above 0, so it has to come from the
    // scores that remain.
    Files::Write(file, text.substr(0, text.find("\"allTimeTopScore\"") - 2));
    EXPECT_EQ(Kept(), "dwmy");
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_TRUE(Files::Exists(file + ".unreadable"));
}

} // namespace
} // namespace game
