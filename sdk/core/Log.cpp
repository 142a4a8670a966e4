/*
 * Sends a message down up to two paths, chosen by two levels that Write compares. Shown messages
 * become records in memory, go to the trackers and then to the engine's log; kept ones become
 * lines that wait in a queue until Init has run, a writer is set and the persistent level isn't
 * None. The state is in one Book with two mutexes, one for the records and one for the kept lines.
 * Init also makes Write a delegate of Logger, which brings in the kits' messages.
 */
#include "sdk/core/Log.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include "sdk/core/Logger.h"
#include <deque>
#include <map>
#include <mutex>
#include <pthread.h>
#include <unistd.h>
#include <utility>

namespace sdk
{

namespace
{

struct Book
{
    // Before Init these defaults apply: a Verbose message is shown but not kept, a Debug one is
    // both. The levels are atomic because Write reads them without a lock.
    std::atomic<LogLevel> runtimeLevel = LogLevel::Verbose;
    std::atomic<LogLevel> persistentLevel = LogLevel::Debug;

    std::mutex recording; // guards what follows
    std::string appName = "GAME";
    int lastSequence = 0;
    std::deque<LogRecord> latest;
    std::map<int, std::function<void(const LogRecord&)>> trackers;
    int lastTracker = 0;

    std::mutex keeping; // guards what follows
    bool isInitialised = false;
    std::deque<std::string> held;
    std::function<void(const std::string&)> writer;
};

Book& TheBook()
{
    return engine::The<Book>();
}

std::string LineOf(Book& book, LogLevel level, std::string_view message, std::string_view tag,
                   const std::exception* exception)
{
    // In the order of LogLevel, whose value is the index: Warning is 3 and gives W.
    static constexpr char Letters[] = "VDIWEF";
    // On Linux a thread's name has at most 15 characters and a closing zero.
    char threadName[16] = "";
    pthread_getname_np(pthread_self(), threadName, sizeof threadName);
    // The name is copied under the lock, as Init may replace it on another thread.
    std::unique_lock lock(book.recording);
    std::string appName = book.appName;
    lock.unlock();
    // A warning tagged Ads from a thread main with id 1234 starts with "[GAME] [ W ] [Ads]
    // [main-1234] ".
    std::string line = engine::Format("[{0}] [ {1} ] [{2}] [{3}-{4}] ", appName,
                                      std::string(1, Letters[int(level)]), tag, threadName, gettid());
    line += message;
    if (exception)
        line += std::string("\nException: ") + exception->what();
    return line;
}

void Record(Book& book, LogLevel level, std::string_view message, std::string_view tag)
{
    LogRecord record{0, std::chrono::system_clock::now(), level, std::string(tag), std::string(message)};
    std::unique_lock lock(book.recording);
    // Numbered and stored under one lock, so latest stays sorted by sequence.
    record.sequence = ++book.lastSequence;
    if (book.latest.size() >= Log::MaxRecords)
        book.latest.pop_front();
    book.latest.push_back(record);
    auto trackers = book.trackers; // they may log, come and go themselves
    lock.unlock();
    // A tracker that is removed on another thread meanwhile may still get this record, as the copy
    // holds it.
    for (const auto& [id, tracker] : trackers)
        tracker(record);
}

void Show(LogLevel level, const std::string& line)
{
    if (level < LogLevel::Warning)
        engine::Log::Info(line);
    else if (level == LogLevel::Warning)
        engine::Log::Warning(line);
    else
        engine::Log::Error(line);
}

// The caller must hold keeping. Lines stay in held until all three conditions are met, so each
// function that changes one of them calls this again.
void WriteHeld(Book& book)
{
    if (!book.isInitialised || !book.writer || book.persistentLevel == LogLevel::None)
        return;
    for (const std::string& line : std::exchange(book.held, {}))
        book.writer(line);
}

void Keep(Book& book, const std::string& line)
{
    std::scoped_lock lock(book.keeping);
    // The line joins the queue even when a writer is there, so that it can't overtake lines still
    // waiting.
    book.held.push_back(line);
    WriteHeld(book);
}

void Write(LogLevel level, std::string_view message, std::string_view tag, const std::exception* exception)
{
    Book& book = TheBook();
    bool isShown = level >= book.runtimeLevel, isKept = level >= book.persistentLevel;
    if (!isShown && !isKept)
        return;
    std::string line = LineOf(book, level, message, tag, exception);
    if (isShown)
    {
        // The record gets the bare message; the exception's text is only in the line.
        Record(book, level, message, tag);
        Show(level, line);
    }
    if (isKept)
        Keep(book, line);
}

} // namespace

void Log::V(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Write(LogLevel::Verbose, message, tag, exception);
}
void Log::D(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Write(LogLevel::Debug, message, tag, exception);
}
void Log::I(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Write(LogLevel::Info, message, tag, exception);
}
void Log::W(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Write(LogLevel::Warning, message, tag, exception);
}
void Log::E(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Write(LogLevel::Error, message, tag, exception);
}
void Log::Fatal(std::string_view message, std::string_view tag, const std::exception* exception)
{
    Write(LogLevel::Fatal, message, tag, exception);
}

void Log::Init(const std::string& appName, LogLevel persistentLevel, LogLevel runtimeLevel)
{
    Book& book = TheBook();
    // Takes both mutexes at once, which std::scoped_lock does without deadlock: the name belongs
    // to recording, the held lines to keeping.
    std::scoped_lock lock(book.recording, book.keeping);
    if (std::exchange(book.isInitialised, true))
        return;
    // After the check for the first call, since a second registration would log the kits' messages
    // twice.
    Logger::AddLogDelegate(Write);
    book.appName = appName;
    book.persistentLevel = persistentLevel;
    book.runtimeLevel = runtimeLevel;
    WriteHeld(book);
}

void Log::SetRuntimeLevel(LogLevel level)
{
    TheBook().runtimeLevel = level;
}

void Log::SetPersistentLevel(LogLevel level)
{
    Book& book = TheBook();
    std::scoped_lock lock(book.keeping);
    // Lines already held stay, even those below the new level; a change from None to another level
    // can release them.
    book.persistentLevel = level;
    WriteHeld(book);
}

void Log::SetPersistentWriter(std::function<void(const std::string& line)> writer)
{
    Book& book = TheBook();
    std::scoped_lock lock(book.keeping);
    book.writer = std::move(writer);
    WriteHeld(book);
}

std::vector<LogRecord> Log::DumpRecords(const std::string& filterTag)
{
    Book& book = TheBook();
    std::scoped_lock lock(book.recording);
    std::vector<LogRecord> records;
    for (const LogRecord& record : book.latest)
        if (filterTag.empty() || record.tag == filterTag || record.tag == book.appName)
            records.push_back(record);
    return records;
}

int Log::AddTracker(std::function<void(const LogRecord&)> tracker)
{
    Book& book = TheBook();
    std::scoped_lock lock(book.recording);
    // Ids count up from 1 and aren't used again, so an old id can't remove a newer tracker.
    book.trackers[++book.lastTracker] = std::move(tracker);
    return book.lastTracker;
}

void Log::RemoveTracker(int id)
{
    Book& book = TheBook();
    std::scoped_lock lock(book.recording);
    book.trackers.erase(id);
}

} // namespace sdk
