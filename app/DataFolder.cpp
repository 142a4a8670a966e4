#include "app/DataFolder.h"

#include "app/Options.h"
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <sys/file.h>
#include <unistd.h>

namespace app
{

namespace fs = std::filesystem;

static fs::path DefaultPath()
{
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    if (data && fs::path(data).is_absolute())
        return fs::path(data) / "pondlight";
    if (!home)
        throw std::invalid_argument("no home folder: name a folder for saved data with --data");
    return fs::path(home) / ".local/share/pondlight";
}

// Rejects symbolic links: in a data folder from someone else, they could make the game overwrite or delete
// any file of the user.
static void RejectSymlinks(const std::string& folder)
{
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error); entry != end(entry); entry.increment(error))
        if (entry->is_symlink(error))
            throw std::invalid_argument("the data folder must not contain symbolic links: " +
                                        entry->path().string());
}

DataFolder::DataFolder(const Options& options) : path(options.dataFolder)
{
    if (path.empty() && options.headless)
    {
        std::error_code none;
        path = (fs::temp_directory_path(none) / "pondlight-XXXXXX").string();
        _isTemporary = !none && mkdtemp(path.data());
        if (!_isTemporary)
            throw std::invalid_argument("no folder for temporary data: name one with --data or TMPDIR");
    }
    else if (path.empty())
        path = DefaultPath().string();
    std::error_code error;
    fs::create_directories(path, error);
    if (error)
        throw std::invalid_argument("can't create the data folder " + path + ": " + error.message());
    path = fs::absolute(path).string();
    if (!options.dataFolder.empty()) // links in the usual folder are the user's own
        RejectSymlinks(path);
    Lock();
}

// Locks the folder against other instances of the game. The kernel releases the lock when the process exits,
// even after a crash.
void DataFolder::Lock()
{
    _lockedFolder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (_lockedFolder < 0 || flock(_lockedFolder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        return;
    close(_lockedFolder);
    throw std::invalid_argument("the game is already running with the data folder " + path);
}

DataFolder::~DataFolder()
{
    close(_lockedFolder);
    std::error_code ignored;
    if (_isTemporary)
        fs::remove_all(path, ignored);
}

} // namespace app
