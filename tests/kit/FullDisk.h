#pragma once

#include <csignal>
#include <sys/resource.h>

namespace engine
{

// While it exists, no file can grow beyond `maxFileSize` bytes, as on a full disk.
class FullDisk
{
public:
    explicit FullDisk(rlim_t maxFileSize = 0)
    {
        getrlimit(RLIMIT_FSIZE, &_before);
        const rlimit full{maxFileSize, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &_before);
        std::signal(SIGXFSZ, _action);
    }
    FullDisk(const FullDisk&) = delete;

private:
    void (*_action)(int) = std::signal(SIGXFSZ, SIG_IGN);
    rlimit _before{};
};

} // namespace engine
