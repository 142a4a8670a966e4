#pragma once

#include <chrono>
#include <functional>
#include <stdexcept>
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

// The SDK's log, usable from any thread: to the engine's log, to the latest records that are kept in memory,
// and to a writer that keeps lines between starts.
namespace Log
{

constexpr size_t MaxRecords = 2000;

void V(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void D(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void I(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void W(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void E(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);
void Fatal(std::string_view message, std::string_view tag = {}, const std::exception* exception = nullptr);

// Only the first call of a program counts. From then on the kits' messages come here, too.
void Init(const std::string& appName, LogLevel persistentLevel, LogLevel runtimeLevel);

// From which level on lines are shown and recorded, and from which they are kept.
void SetRuntimeLevel(LogLevel level);
void SetPersistentLevel(LogLevel level);

// Gets the lines to keep, first those that have waited for it and for Init. It must not log here itself.
void SetPersistentWriter(std::function<void(const std::string& line)> writer);

// The latest, the oldest first: all, or those with that tag or the application's name as their tag.
std::vector<LogRecord> DumpRecords(const std::string& filterTag = {});

// `tracker` is called with each new record, on the thread that logs. The answer is what removes it.
int AddTracker(std::function<void(const LogRecord&)> tracker);
void RemoveTracker(int id);

} // namespace Log

} // namespace sdk
