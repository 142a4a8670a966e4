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

// Rejects all but ordinary files and folders. In a data folder from someone else, a symbolic link could make
// the game overwrite or delete any file of the user, and a named pipe would stop it forever.
static void RejectSpecialFiles(const fs::path& folder)
{
    std::error_code error;
    for (fs::directory_iterator entry(folder, error); entry != end(entry); entry.increment(error))
    {
        const fs::path path = entry->path();
        const fs::file_type type = entry->symlink_status(error).type();
        if (type != fs::file_type::regular && type != fs::file_type::directory)
            throw std::invalid_argument("the data folder must only contain files and folders, not " +
                                        path.string());
        if (type == fs::file_type::directory && access(path.c_str(), X_OK) == 0) // not root's lost+found
            RejectSpecialFiles(path);
    }
    if (error) // what can't be listed may still be written to
        throw std::invalid_argument("can't read the folder " + folder.string() + ": " + error.message());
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
    Lock();
    if (!options.dataFolder.empty()) // links in the usual folder are the user's own
        RejectSpecialFiles(path);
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
