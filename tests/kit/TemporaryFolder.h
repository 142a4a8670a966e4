#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

namespace engine
{

// A temporary folder, deleted by the destructor.
struct TemporaryFolder
{
    std::string path = "/tmp/pondlight-test-XXXXXX";

    TemporaryFolder()
    {
        if (!mkdtemp(path.data()))
            throw std::runtime_error("can't make " + path);
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
};

} // namespace engine
