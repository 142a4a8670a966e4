#pragma once

#include <string>

// Log files that outlive the program, for any thread. They lie beside the saved data: logs/NAME.log is
// written, NAME.1.log came before it, and so on. Where nothing is saved there are none.
namespace sdk::OfflineLog
{

enum class FormatterMode { MAIN, RAW }; // with the time before each message, or as it is

constexpr int DefaultFileSize = 10'485'760; // bytes
constexpr int DefaultFileCount = 7;

// Goes on where the last program has stopped. False without a name or saved data.
bool CreateLogger(const std::string& logName, int fileSizeLimit = DefaultFileSize,
                  int fileCount = DefaultFileCount, FormatterMode formatter = FormatterMode::MAIN);

// False when nothing was written.
bool LogMessage(const std::string& logName, const std::string& message);

std::string GetLogRootDir(); // empty when there is none

} // namespace sdk::OfflineLog
