#pragma once

#include <string>

namespace app
{

struct Options;

// Where saved data lies. A headless run that names no folder begins anew each time, and so always does the
// same: its folder ends with it. Of two games that save in one place the last to write would take from the player
// what he got in the other, so there is only one.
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
