#pragma once

#include <string>

namespace app
{

struct Options;

// The folder for saved data, locked against other instances of the game, which would overwrite its files. A
// headless run without --data gets a temporary folder, so each run starts from the same state.
class DataFolder
{
public:
    explicit DataFolder(const Options& options);
    ~DataFolder();
    DataFolder(const DataFolder&) = delete;

    std::string path;

private:
    void Lock();

    bool _isTemporary = false;
    int _lockedFolder = -1; // file descriptor that holds the lock
};

} // namespace app
