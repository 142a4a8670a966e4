#include "sdk/core/log/Log.h"

#include "engine/host/Log.h"
#include "engine/tree/Service.h"
#include "engine/values/Format.h"
#include "sdk/core/log/Logger.h"
#include "sdk/core/log/OfflineLog.h"
#include <deque>
#include <mutex>
#include <pthread.h>
#include <unistd.h>
#include <utility>

namespace sdk
{

using engine::Format;
using Tracker = std::function<void(const LogRecord&)>;

static constexpr auto OfflineLogName = "kivosdk";

namespace
{
struct LogState
{
    std::atomic<LogLevel> runtimeLevel = LogLevel::Verbose;
    std::atomic<LogLevel> persistentLevel = LogLevel::Debug;
    std::atomic<bool> hasInitStarted = false;

    std::mutex recordsMutex; // guards the members down to `trackers`
    std::string appName = "GAME";
    int lastSequence = 0;
    std::deque<LogRecord> records;
    std::vector<std::weak_ptr<Tracker>> trackers;

    std::mutex fileMutex; // guards the members below, and keeps the lines in order
    bool isInitialized = false;
    std::deque<std::string> buffered; // lines buffered until Init
};
} // namespace

static LogState& TheLogState()
{
    return engine::The<LogState>();
}

void Log::Create()
{
    TheLogState();
    Logger::Create();
    OfflineLog::Create();
}

// "[GAME] [ I ] [Ads] [main-4711] text"
static std::string LineOf(LogLevel level, std::string_view message, std::string_view tag,
                          const std::exception* exception)
{
    static constexpr std::string_view Letters[]{"V", "D", "I", "W", "E", "F"};
    char thread[16] = "";
    pthread_getname_np(pthread_self(), thread, sizeof thread);
    LogState& state = TheLogState();
    std::unique_lock lock(state.recordsMutex);
    std::string line = Format("[{0}] [ {1} ] [{2}] [{3}-{4}] {5}", state.appName, Letters[int(level)], tag,
                              thread, gettid(), message);
    lock.unlock();
    return exception ? Format("{0}\nException: {1}", line, exception->what()) : line;
}

// Exceptions of a tracker are logged, and never reach the code that logs.
static void CallTracker(const Tracker& tracker, const LogRecord& record)
{
    try
    {
        tracker(record);
    }
    catch (const std::exception& error)
    {
        engine::Log::Warning(Format("[Log] a tracker threw and was skipped: {0}", error.what()));
    }
}

static void Record(LogLevel level, std::string_view message, std::string_view tag)
{
    LogRecord record{0, std::chrono::system_clock::now(), level, std::string(tag), std::string(message)};
    LogState& state = TheLogState();
    std::unique_lock lock(state.recordsMutex);
    record.sequence = ++state.lastSequence;
    if (state.records.size() == Log::MaxRecords)
        state.records.pop_front();
    state.records.push_back(record);
    std::erase_if(state.trackers, [](const auto& tracker) { return tracker.expired(); });
    std::vector<std::weak_ptr<Tracker>> trackers = state.trackers;
    lock.unlock(); // trackers may log, too
    for (const std::weak_ptr<Tracker>& tracker : trackers)
        if (std::shared_ptr<Tracker> call = tracker.lock())
            CallTracker(*call, record);
}

static void WriteToEngineLog(LogLevel level, const std::string& line)
{
    if (level < LogLevel::Warning)
        engine::Log::Info(line);
    else if (level == LogLevel::Warning)
        engine::Log::Warning(line);
    else
        engine::Log::Error(line);
}

static void FlushBuffered(LogState& state)
{
    if (!state.isInitialized || state.persistentLevel == LogLevel::None)
        return;
    for (const std::string& line : std::exchange(state.buffered, {}))
        OfflineLog::LogMessage(OfflineLogName, line);
}

static void Persist(std::string line)
{
    LogState& state = TheLogState();
    std::scoped_lock lock(state.fileMutex);
    if (state.buffered.size() == Log::MaxRecords)
        state.buffered.pop_front();
    state.buffered.push_back(std::move(line));
    FlushBuffered(state);
}

void Log::Write(LogLevel level, std::string_view message, std::string_view tag,
                const std::exception* exception)
{
    if (level > LogLevel::Fatal) // None is only for the minimum levels
        level = LogLevel::Warning;
    bool isShown = level >= TheLogState().runtimeLevel;
    bool isPersistent = level >= TheLogState().persistentLevel;
    if (!isShown && !isPersistent)
        return;
    std::string line = LineOf(level, message, tag, exception);
    if (isShown)
    {
        Record(level, message, tag);
        WriteToEngineLog(level, line);
    }
    if (isPersistent)
        Persist(std::move(line));
}

void Log::Guard(const std::function<void()>& callback, std::string_view tag, std::string_view failure)
{
    try
    {
        callback();
    }
    catch (const std::exception& error)
    {
        E(failure, tag, &error);
    }
}

void Log::Init(const std::string& appName, int persistentLogFileSize, int persistentLogCount,
               LogLevel persistentLevel, LogLevel runtimeLevel)
{
    LogState& state = TheLogState();
    if (state.hasInitStarted.exchange(true))
        return;
    Logger::AddLogDelegate(Write);
    OfflineLog::CreateLogger(OfflineLogName, persistentLogFileSize, persistentLogCount); // may log a warning
    std::scoped_lock lock(state.recordsMutex, state.fileMutex);
    state.isInitialized = true;
    state.appName = appName;
    state.persistentLevel = persistentLevel;
    state.runtimeLevel = runtimeLevel;
    FlushBuffered(state);
}

void Log::SetRuntimeLevel(LogLevel level)
{
    TheLogState().runtimeLevel = level;
}

void Log::SetPersistentLevel(LogLevel level)
{
    LogState& state = TheLogState();
    std::scoped_lock lock(state.fileMutex);
    state.persistentLevel = level;
    FlushBuffered(state);
}

std::vector<LogRecord> Log::DumpRecords(const std::string& filterTag)
{
    LogState& state = TheLogState();
    std::scoped_lock lock(state.recordsMutex);
    std::vector<LogRecord> records;
    for (const LogRecord& record : state.records)
        if (filterTag.empty() || record.tag == filterTag || record.tag == state.appName)
            records.push_back(record);
    return records;
}

std::shared_ptr<void> Log::AddTracker(Tracker tracker)
{
    auto kept = std::make_shared<Tracker>(std::move(tracker));
    LogState& state = TheLogState();
    std::scoped_lock lock(state.recordsMutex);
    state.trackers.push_back(kept);
    return kept;
}

} // namespace sdk
