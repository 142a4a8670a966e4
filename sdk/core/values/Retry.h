#pragma once

#include <algorithm>
#include <cstdint>

namespace sdk
{

namespace MathUtils
{
std::int64_t Fibonacci(int n, int offset = 0); // 1, 1, 2, 3, 5, .. for n + offset from 0 to 90
}

// Delay before the next retry, in seconds (Fibonacci backoff within these limits):
//     co_await engine::RealSeconds(RetryDelay(++_failures, 5, 900));
inline float RetryDelay(int failures, float minSeconds, float maxSeconds)
{
    return std::clamp(float(MathUtils::Fibonacci(std::min(failures, 60))), minSeconds, maxSeconds);
}

} // namespace sdk
