#include "sdk/core/log/OfflineLog.h"

#include "engine/host/Device.h"
#include "engine/host/Log.h"
#include "engine/tasks/Clock.h"
#include "engine/tree/Service.h"
#include "engine/values/Format.h"
#include <ctime>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>

namespace sdk
{

namespace fs = std::filesystem;
using engine::Format;

namespace
{
struct RollingFile
{
    std::string path; // without the extension
    std::uintmax_t sizeLimit;
    int count;
    OfflineLog::FormatterMode formatter;
    std::ofstream stream;

    std::string NameOf(int age) const { return path + (age ? "." + std::to_string(age) : "") + ".log"; }
    void Open();
    void Roll();
    bool Append(const std::string& line);
};

struct Loggers
{
    std::mutex mutex;
    std::map<std::string, RollingFile> byName;
};
} // namespace

// Creates the folder on the first write, not earlier.
void RollingFile::Open()
{
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);
    stream = std::ofstream(NameOf(0), std::ios::app | std::ios::ate);
}

void RollingFile::Roll()
{
    std::error_code ignored;
    fs::remove(NameOf(count - 1), ignored);
    for (int age = count - 1; age > 0; --age)
        fs::rename(NameOf(age - 1), NameOf(age), ignored);
    Open();
}

bool RollingFile::Append(const std::string& line)
{
    std::error_code ignored;
    if (!stream.is_open() || !stream || !fs::exists(NameOf(0), ignored)) // it may have been deleted
        Open();
    if (auto size = stream.tellp(); size > 0 && std::uintmax_t(size) + line.size() > sizeLimit)
        Roll();
    return bool(stream << line << std::flush);
}

// Uses the system time: the engine's clock is for the main thread only.
static std::string Now()
{
    return engine::Clock::FormatDate("%Y-%m-%d %H:%M:%S ", engine::Clock::Local(std::time(nullptr) * 1000LL));
}

static bool CheckNotEmpty(const std::string& text, const std::string& what)
{
    if (text.empty())
        engine::Log::Warning(what + " cannot be null or empty");
    return !text.empty();
}

void OfflineLog::Create()
{
    engine::The<Loggers>();
}

bool OfflineLog::CreateLogger(const std::string& logName, int fileSizeLimit, int fileCount,
                              FormatterMode formatter)
{
    if (!CheckNotEmpty(logName, "Log name"))
        return false;
    if (fileSizeLimit <= 0)
    {
        engine::Log::Warning(Format("Invalid file size limit: {0}. Using default value.", fileSizeLimit));
        fileSizeLimit = DefaultFileSize;
    }
    if (fileCount <= 0)
    {
        engine::Log::Warning(Format("Invalid file count: {0}. Using default value.", fileCount));
        fileCount = DefaultFileCount;
    }
    std::string folder = GetLogRootDir();
    if (folder.empty())
        return false;
    Loggers& loggers = engine::The<Loggers>();
    std::scoped_lock lock(loggers.mutex);
    loggers.byName[logName] = {
        folder + "/" + logName, std::uintmax_t(fileSizeLimit), fileCount, formatter, {}};
    return true;
}

bool OfflineLog::LogMessage(const std::string& logName, const std::string& message)
{
    if (!CheckNotEmpty(logName, "Log name") || !CheckNotEmpty(message, "Message"))
        return false;
    Loggers& loggers = engine::The<Loggers>();
    std::scoped_lock lock(loggers.mutex);
    auto found = loggers.byName.find(logName);
    if (found == loggers.byName.end())
        return false;
    RollingFile& file = found->second;
    return file.Append((file.formatter == FormatterMode::MAIN ? Now() : "") + message + "\n");
}

std::string OfflineLog::GetLogRootDir()
{
    const std::string& data = engine::ThisDevice().dataFolder;
    return data.empty() ? "" : data + "/logs";
}

} // namespace sdk
