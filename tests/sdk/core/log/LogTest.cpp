/*
 * Checks where a logged line ends up: in the engine's log, in the log file, in the records kept in
 * memory and with the trackers. File and records have separate minimum levels, which Init() sets,
 * and lines logged before Init() are held back for the file. The fixture's `shown`, Kept() and
 * Recorded() each read one of these places. Other tests cover several threads, failing listeners,
 * and the restart and end of the program.
 */
#include "sdk/core/log/Log.h"

#include "engine/host/Device.h"
#include "engine/host/Log.h"
#include "engine/tree/Scene.h"
#include "engine/values/Format.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "sdk/core/log/FallbackLog.h"
#include "sdk/core/start/PlatformServices.h"
#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>
#include <thread>

namespace sdk
{

struct LogTest : testing::Test
{
    engine::Player player;
    engine::TemporaryFolder folder;
    std::string shown; // lines in the engine's log
    // Listens for as long as the pointer lives. It is declared after `shown` and so destroyed
    // before it, which keeps the listener from writing to a dead string.
    std::shared_ptr<void> listening =
        engine::Log::AddListener([this](engine::Log::Kind kind, std::string_view text) {
            shown += engine::ToText(kind) + " " + std::string(text) + "\n";
        });

    LogTest() { engine::ThisDevice().dataFolder = folder.path; }
    ~LogTest() { engine::ThisDevice().dataFolder.clear(); }

    static void Init(LogLevel persistentLevel, LogLevel runtimeLevel, const std::string& appName = "Pond")
    {
        Log::Init(appName, 1'000'000, 2, persistentLevel, runtimeLevel);
    }

    // The messages in the log file, without time and level. Each test message is a single word.
    std::string Kept() const
    {
        std::ifstream file(folder.path + "/logs/kivosdk.log");
        std::string messages;
        for (std::string line; std::getline(file, line);)
            messages += line.substr(line.rfind(' '));
        return messages;
    }

    static std::string Recorded(const std::string& filterTag = {})
    {
        std::string messages;
        for (const LogRecord& record : Log::DumpRecords(filterTag))
            messages += " " + record.message;
        return messages;
    }
};

TEST_F(LogTest, LineHasAppLevelTagAndThread)
{
    Init(LogLevel::Debug, LogLevel::Verbose);
    std::runtime_error error("disk full");
    // The placeholder stays as it is, since the message is not formatted. The error's text follows
    // on a line of its own.
    Log::W("No {0}", "Ads", &error);
    EXPECT_TRUE(std::regex_match(
        shown, std::regex(R"(Warning \[Pond\] \[ W \] \[Ads\] \[.*-\d+\] No \{0\}\nException: disk full\n)")))
        << shown;
    Log::E("broken");
    EXPECT_EQ(player.Errors().size(), 1);
}

TEST_F(LogTest, ListenersMayUseItDuringInit)
{
    // Starts at 1, so that 0 proves the listener has run, and that it could read the records in
    // the middle of Init().
    size_t records = 1;
    auto reading = engine::Log::AddListener([&](auto...) { records = Log::DumpRecords().size(); });
    Log::Init("Pond", 0, 2, LogLevel::Debug, LogLevel::Debug); // warns about the size
    EXPECT_EQ(records, 0);
}

TEST_F(LogTest, LinesAreBufferedUntilInit)
{
    Log::V("verbose");
    Log::D("one");
    Log::D("two");
    EXPECT_EQ(Kept(), "");
    // The waiting lines were filtered when they were logged, so "one" and "two" are written
    // although Debug is below the new level Info.
    Init(LogLevel::Info, LogLevel::Fatal);
    EXPECT_EQ(Kept(), " one two");
    Init(LogLevel::Verbose, LogLevel::Verbose, "Other"); // ignored: already initialized
    Log::D("three");
    Log::I("four");
    EXPECT_EQ(Kept(), " one two four");
    // Before Init() even verbose lines are recorded. Afterwards the runtime level is Fatal, which
    // leaves out "three" and "four".
    EXPECT_EQ(Recorded(), " verbose one two");
}

TEST_F(LogTest, LinesAreBufferedWhilePersistentLevelIsNone)
{
    Log::I("early");
    Init(LogLevel::None, LogLevel::Verbose);
    Log::I("never");
    EXPECT_EQ(Kept(), "");
    // Writes what was logged before Init(), even though "early" is below Warning. "never" was
    // logged while the level was None and is gone for good.
    Log::SetPersistentLevel(LogLevel::Warning);
    Log::W("late");
    EXPECT_EQ(Kept(), " early late");
}

TEST_F(LogTest, RecordsAreLimitedAndCanBeFiltered)
{
    Log::SetPersistentLevel(LogLevel::None);
    // With the two lines below this makes one record more than the limit, so the oldest is dropped
    // and the first one left has the number 2.
    for (size_t i = 0; i < Log::MaxRecords - 1; ++i)
        Log::V("old", "Old");
    Log::V("mine", "Ads");
    Log::V("all", "GAME");
    EXPECT_EQ(Log::DumpRecords().size(), Log::MaxRecords);
    EXPECT_EQ(Log::DumpRecords().front().sequence, 2);
    // Lines tagged "GAME" pass every filter.
    EXPECT_EQ(Recorded("Ads"), " mine all");
}

TEST_F(LogTest, TrackersAreCalledUntilReleased)
{
    std::string heard;
    // "a" makes the tracker log "b" from inside its own call. That nested call releases the
    // tracker while it is running, so "c" is not heard.
    std::shared_ptr<void> tracking = Log::AddTracker([&](const LogRecord& record) {
        heard += record.message;
        if (record.message == "a")
            Log::I("b"); // a listener may log
        else
            tracking.reset();
    });
    Log::I("a");
    Log::I("c");
    EXPECT_EQ(heard, "ab");
}

TEST_F(LogTest, ThrowingTrackerIsSkipped)
{
    // Registered first, so its exception must neither reach the caller of Log::I() nor keep the
    // second tracker from being called.
    auto failing = Log::AddTracker([](auto&) { throw std::runtime_error("broken"); });
    int heard = 0;
    auto tracking = Log::AddTracker([&](auto&) { ++heard; });
    Log::I("a");
    EXPECT_EQ(heard, 1);
}

TEST_F(LogTest, IsThreadSafe)
{
    Init(LogLevel::Debug, LogLevel::Verbose);
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([] {
            for (int k = 0; k < 50; ++k)
                Logger::I("busy", "Worker");
        });
    for (std::thread& thread : threads)
        thread.join();
    std::string kept = Kept();
    // 4 threads with 50 lines each. Kept() adds one space per line, so lost lines would change the
    // count.
    EXPECT_EQ(std::ranges::count(kept, ' '), 200);
    EXPECT_EQ(Log::DumpRecords("Worker").back().sequence, 200);
}

TEST_F(LogTest, ReceivesLoggerMessagesAfterInit)
{
    // Logger has no receiver before Init(), so the line is dropped, while FallbackLog writes to
    // the engine's log directly.
    Logger::I("lost", "Codec");
    EXPECT_EQ(shown, "");
    FallbackLog::W("bad frame", "Codec");
    EXPECT_EQ(shown, "Warning [Codec] bad frame\n");

    // A delegate that throws must not keep the messages from Log.
    Logger::AddLogDelegate([](auto...) { throw std::runtime_error("broken"); });
    Init(LogLevel::None, LogLevel::Verbose);
    Logger::D("one", "Codec");
    FallbackLog::W("two", "Codec");
    EXPECT_EQ(Recorded("Codec"), " one two");
}

TEST_F(LogTest, RestartResetsTheLog)
{
    Init(LogLevel::Fatal, LogLevel::Fatal);
    // A new player restarts the program. The Fatal level is forgotten, so a verbose line is
    // recorded again, and Logger is without a receiver until the next Init().
    engine::Player next;
    Log::V("first", "GAME");
    EXPECT_EQ(Recorded("Pond"), " first");
    EXPECT_FALSE(Logger::IsValid());
}

struct Farewell
{
    ~Farewell() { Log::I("bye"); }
};

TEST_F(LogTest, PlatformServiceCanLogUntilItIsDeleted)
{
    // The registry holds the sole reference, so the service is deleted, and logs, during
    // Scene::End(). The log has to stay open until then.
    PlatformServices::Register(std::make_shared<Farewell>());
    Init(LogLevel::Info, LogLevel::Info);
    engine::Scene::End();
    EXPECT_EQ(Kept(), " bye");
}

} // namespace sdk
