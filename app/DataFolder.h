#pragma once

#include <string>

namespace app
{

struct Options;

// Where saved data lies. A headless run that names no folder begins anew each time, and so always does the
// same: its folder ends with it. Only one game can use a folder: of two, the last to write would take from
// the player what they got in the other.
class DataFolder
{
public:
    explicit DataFolder(const Options& options);
    ~DataFolder();
    DataFolder(const DataFolder&) = delete;

    std::string path;

private:
    void Lock();

    bool _passing = false;
    int _folder = -1; // open, and locked by this program
};

} // namespace app
