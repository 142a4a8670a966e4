#pragma once

#include <string>

// Log files with rotation. Thread-safe. The data folder has the current file as logs/NAME.log, the previous
// one as logs/NAME.1.log, and so on. Without a data folder nothing is written.
namespace sdk::OfflineLog
{

enum class FormatterMode { MAIN, RAW }; // with a timestamp before each message, or without

constexpr int DefaultFileSize = 10'485'760; // bytes
constexpr int DefaultFileCount = 7;

void Create(); // see Log::Create

// Appends to the existing log file. Returns false if the name is empty or there is no data folder.
bool CreateLogger(const std::string& logName, int fileSizeLimit = DefaultFileSize,
                  int fileCount = DefaultFileCount, FormatterMode formatter = FormatterMode::MAIN);

// Returns false if the logger doesn't exist, the message is empty, or writing fails.
bool LogMessage(const std::string& logName, const std::string& message);

std::string GetLogRootDir(); // empty without a data folder

} // namespace sdk::OfflineLog
