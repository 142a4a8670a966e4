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
    int sequence = 0; // from 1
    std::chrono::system_clock::time_point time;
    LogLevel level = LogLevel::Verbose;
    std::string tag;
    std::string message; // as it was given
};

// The SDK's log, for any thread. A message becomes a line in the engine's log, a record in memory, and a line
// for the file that outlives the program.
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

// Only the first call of a program counts. From then on lines go to the offline log "kivosdk", beginning with
// those that were held until now, and the native kits log here, too.
void Init(const std::string& appName, int persistentLogFileSize, int persistentLogCount,
          LogLevel persistentLevel, LogLevel runtimeLevel);

void SetRuntimeLevel(LogLevel level);    // the lowest that is shown and recorded
void SetPersistentLevel(LogLevel level); // the lowest that goes to the file

// The latest records, the oldest first: all of them, or those with this tag or the application's name as tag.
std::vector<LogRecord> DumpRecords(const std::string& filterTag = {});

// `tracker` gets each new record, on the thread that logs, for as long as the result is kept.
[[nodiscard]] std::shared_ptr<void> AddTracker(std::function<void(const LogRecord&)> tracker);

} // namespace Log

// For ids and tokens, which the log must not tell: "ab****gh". A short one shows nothing but its length.
std::string ToSecretString(std::string_view value, size_t maxVisible);

} // namespace sdk
