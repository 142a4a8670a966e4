/*
 * Checks the named log files: how they roll over at a size limit, survive a restart or deletion,
 * and report failures as false instead of throwing. Most tests create a logger in a temporary data
 * folder, log a few short messages and compare Files(), which joins the names and contents of all
 * files in the log folder.
 */
#include "sdk/core/log/OfflineLog.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <regex>

namespace sdk
{

using OfflineLog::FormatterMode;

namespace
{
struct OfflineLogTest : testing::Test
{
    engine::Player player;
    engine::TemporaryFolder folder;

    OfflineLogTest() { engine::ThisDevice().dataFolder = folder.path; }
    ~OfflineLogTest() { engine::ThisDevice().dataFolder.clear(); }

    // The content of all log files: "a.log: one two, a.1.log: .."
    std::string Files() const
    {
        std::string files;
        for (const std::string& name : engine::Files::List(OfflineLog::GetLogRootDir()))
        {
            // A file that can't be read shows up as "?" rather than as empty.
            std::string text = engine::Files::Read(OfflineLog::GetLogRootDir() + "/" + name).value_or("?");
            std::ranges::replace(text, '\n', ' ');
            files += name + ": " + text;
        }
        return files;
    }
};
} // namespace

TEST_F(OfflineLogTest, RollsOverAndKeepsTheLatestFiles)
{
    // Each message takes its length plus a line break, so "one" and "two" fill the 8 bytes exactly
    // and "three" begins a new file. Older files move up a number, and the one beyond the third is
    // deleted. "much longer" exceeds the limit by itself and gets a whole file.
    OfflineLog::CreateLogger("a", 8, 3, FormatterMode::RAW);
    for (const char* message : {"one", "two", "three", "four", "much longer", "5"})
        EXPECT_TRUE(OfflineLog::LogMessage("a", message));
    EXPECT_EQ(Files(), "a.1.log: much longer a.2.log: four a.log: 5 ");

    engine::Player next; // restarts the program
    OfflineLog::CreateLogger("a", 8, 3, FormatterMode::RAW);
    // The size of the existing file counts after the restart: "5" and "6" take 4 bytes, and
    // "seven" would make it 10.
    OfflineLog::LogMessage("a", "6");
    OfflineLog::LogMessage("a", "seven");
    EXPECT_EQ(Files(), "a.1.log: 5 6 a.2.log: much longer a.log: seven ");
}

TEST_F(OfflineLogTest, SingleFileIsOverwritten)
{
    // With one file there is nowhere to move old lines, so "three" replaces them.
    OfflineLog::CreateLogger("a", 8, 1, FormatterMode::RAW);
    for (const char* message : {"one", "two", "three"})
        OfflineLog::LogMessage("a", message);
    EXPECT_EQ(Files(), "a.log: three ");
}

TEST_F(OfflineLogTest, DeletedFileIsCreatedAgain)
{
    OfflineLog::CreateLogger("a", 8, 1, FormatterMode::RAW);
    OfflineLog::LogMessage("a", "one");
    // Removes the folder along with the file, and the next message has to create both.
    std::filesystem::remove_all(OfflineLog::GetLogRootDir());
    OfflineLog::LogMessage("a", "two");
    EXPECT_EQ(Files(), "a.log: two ");
}

TEST_F(OfflineLogTest, LinesHaveATimestampByDefault)
{
    OfflineLog::CreateLogger("a", 0, -1); // the default limits
    OfflineLog::LogMessage("a", "one");
    EXPECT_TRUE(std::regex_match(Files(), std::regex(R"(a.log: \d{4}-\d\d-\d\d \d\d:\d\d:\d\d one )")))
        << Files();
}

TEST_F(OfflineLogTest, FailuresReturnFalse)
{
    EXPECT_FALSE(OfflineLog::CreateLogger(""));
    EXPECT_FALSE(OfflineLog::LogMessage("unknown", "one"));
    OfflineLog::CreateLogger("a");
    // An empty message is refused even by an existing logger.
    EXPECT_FALSE(OfflineLog::LogMessage("a", ""));

    std::string inTheWay = OfflineLog::GetLogRootDir() + "/a.log";
    // A folder with the log file's name makes writing fail. The logger stays usable and writes
    // again once the folder is gone.
    std::filesystem::create_directories(inTheWay);
    EXPECT_FALSE(OfflineLog::LogMessage("a", "lost"));
    std::filesystem::remove(inTheWay);
    EXPECT_TRUE(OfflineLog::LogMessage("a", "found"));

    // Without a data folder there is no place for log files, so no logger can be created.
    engine::ThisDevice().dataFolder.clear();
    EXPECT_FALSE(OfflineLog::CreateLogger("b"));
}

} // namespace sdk
