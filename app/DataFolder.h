#pragma once

#include <string>

namespace app
{

struct Options;

// Where saved data lies. A headless run that names no folder begins anew each time, and so always does the
// same: its folder ends with it.
class DataFolder
{
public:
    explicit DataFolder(const Options& options);
    ~DataFolder();
    DataFolder(const DataFolder&) = delete;

    std::string path;

private:
    bool _passing = false;
};

} // namespace app
