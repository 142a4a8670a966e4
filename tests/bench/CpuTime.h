#pragma once

#include <ctime>

namespace engine
{

// CPU time used so far by all threads of this process, in milliseconds.
inline double CpuMilliseconds(clockid_t clock = CLOCK_PROCESS_CPUTIME_ID)
{
    std::timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

} // namespace engine
