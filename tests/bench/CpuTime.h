#pragma once

#include <ctime>

namespace engine
{

// What all threads of this program have taken from the processor so far, in milliseconds: other programs don't
// count.
inline double CpuMilliseconds(clockid_t clock = CLOCK_PROCESS_CPUTIME_ID)
{
    std::timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

} // namespace engine
