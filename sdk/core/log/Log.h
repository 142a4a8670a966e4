#pragma once

#include <chrono>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace sdk
{

enum class LogLevel { Verbose, Debug, Info, Warning, Error, Fatal, None = 0xFFFF };

struct LogRecord
{
    int sequence = 0; // starts at 1
    std::chrono::system_clock::time_point time;
    LogLevel level = LogLevel::Verbose;
    std::string tag;
    std::string message; // without the tag and the exception's text
};

// The SDK's log, thread-safe. Messages go to the engine's log, to the records in memory, and to a log file.
// Secrets aren't masked here: callers do that with the functions in Secrets.h.
namespace Log
{

constexpr size_t MaxRecords = 2000;

void Write(LogLevel level, std::string_view message, std::string_view tag = {},
           const std::exception* exception = nullptr);

inline void V(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Verbose, message, tag, exception);
}
inline void D(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Debug, message, tag, exception);
}
inline void I(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Info, message, tag, exception);
}
inline void W(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Warning, message, tag, exception);
}
inline void E(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr)
{
    Write(LogLevel::Error, message, tag, exception);
}

// Runs a callback of the app. Logs its exceptions after `failure`, so that the SDK can go on.
void Guard(const std::function<void()>& callback, std::string_view tag,
           std::string_view failure = "A callback failed");

// Creates all that the log consists of. Services that are created later can log until they are deleted, also
// from their own threads.
void Create();

// Writes all lines buffered so far to the offline log "kivosdk". From then on, new lines are written there at
// once, and the log also receives the messages of Logger. Only the first call has an effect.
void Init(const std::string& appName, int persistentLogFileSize, int persistentLogCount,
          LogLevel persistentLevel, LogLevel runtimeLevel);

void SetRuntimeLevel(LogLevel level);    // minimum level for the engine's log and the records
void SetPersistentLevel(LogLevel level); // minimum level for the log file

// Returns the latest records, oldest first. `filterTag` selects those tagged with it or with the app name.
std::vector<LogRecord> DumpRecords(const std::string& filterTag = {});

// Calls `tracker` with each new record, on the logging thread, until the returned handle is released. It may
// log, too, but is also called with its own records.
[[nodiscard]] std::shared_ptr<void> AddTracker(std::function<void(const LogRecord&)> tracker);

} // namespace Log

} // namespace sdk
