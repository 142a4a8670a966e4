#include "engine/host/Files.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

namespace engine
{

namespace fs = std::filesystem;
using Stream = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

[[noreturn]] static void Fail(const std::string& what)
{
    throw std::system_error(errno, std::generic_category(), what);
}

bool Files::Exists(const std::string& path)
{
    std::error_code ignored;
    return fs::exists(path, ignored);
}

std::optional<std::string> Files::Read(const std::string& file)
{
    std::error_code error;
    if (!fs::is_regular_file(file, error))
        return {};
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    if (!stream)
        return {};
    std::string content(size_t(stream.tellg()), '\0');
    stream.seekg(0);
    stream.read(content.data(), std::streamsize(content.size()));
    return stream ? std::optional(std::move(content)) : std::nullopt;
}

static bool IsStillNamed(int descriptor, const std::string& file)
{
    struct stat opened, named;
    return fstat(descriptor, &opened) == 0 && stat(file.c_str(), &named) == 0 &&
           opened.st_ino == named.st_ino && opened.st_dev == named.st_dev;
}

// Opens a file with an exclusive lock, which holds against other threads and processes. If the previous
// writer has renamed the file while this one waited for the lock, opens a new one.
static Stream OpenLocked(const std::string& file)
{
    for (;;)
    {
        Stream stream(std::fopen(file.c_str(), "ab"), std::fclose);
        if (!stream)
            return stream;
        flock(fileno(stream.get()), LOCK_EX);
        if (IsStillNamed(fileno(stream.get()), file))
            return stream;
    }
}

static bool WriteAndSync(std::FILE* stream, std::string_view content)
{
    return ftruncate(fileno(stream), 0) == 0 &&
           std::fwrite(content.data(), 1, content.size(), stream) == content.size() &&
           std::fflush(stream) == 0 && fsync(fileno(stream)) == 0;
}

// Syncs the folder, as a crash could undo the rename otherwise.
static void SyncFolder(const fs::path& folder)
{
    int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return;
    fsync(descriptor);
    close(descriptor);
}

void Files::Write(const std::string& file, std::string_view content)
{
    fs::path folder = fs::absolute(file).parent_path();
    fs::create_directories(folder);
    std::string temporary = file + ".new";
    Stream stream = OpenLocked(temporary);
    if (!stream)
        Fail("can't write " + temporary);
    if (!WriteAndSync(stream.get(), content) || std::rename(temporary.c_str(), file.c_str()) != 0)
    {
        int reason = errno;
        std::remove(temporary.c_str());
        errno = reason;
        Fail("can't write " + file);
    }
    SyncFolder(folder);
}

void Files::Remove(const std::string& path)
{
    std::error_code error;
    for (int attempt = 0; attempt < 10; ++attempt) // another thread may write to the folder meanwhile
        if (fs::remove_all(path, error); !error)
            return;
    fs::remove_all(path);
}

std::vector<std::string> Files::List(const std::string& folder)
{
    std::vector<std::string> names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
        names.push_back(entry.path().filename().string());
    std::sort(names.begin(), names.end());
    return names;
}

// Returns the first name that no other file has.
static std::string BackupNameOf(const std::string& file)
{
    std::string name = file + ".unreadable";
    std::error_code ignored;
    for (int number = 2; Files::Exists(name) && !fs::equivalent(name, file, ignored); ++number)
        name = file + ".unreadable" + std::to_string(number);
    return name;
}

std::string Files::BackUp(const std::string& file)
{
    std::string name = BackupNameOf(file);
    if (Exists(name)) // from an earlier start, which couldn't write a new file
        return name;
    std::error_code error; // folders have no hard links
    fs::create_hard_link(file, name, error);
    return error ? MoveToBackup(file) : name;
}

std::string Files::MoveToBackup(const std::string& file)
{
    std::string name = BackupNameOf(file);
    fs::rename(file, name);
    fs::remove(file); // rename does nothing if both are names of the same file
    return name;
}

} // namespace engine
