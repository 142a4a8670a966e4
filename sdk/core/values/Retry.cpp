/*
 * Computes Fibonacci numbers in a loop. Fibonacci(4) takes four steps and returns 5.
 */
#include "sdk/core/values/Retry.h"

#include <utility>

namespace sdk
{

std::int64_t MathUtils::Fibonacci(int n, int offset)
{
    std::int64_t number = 1, next = 1;
    // `next` runs one step ahead, so it sets the upper limit of 90: one more step would overflow
    // it. At 0 or below the loop doesn't run and the result is 1.
    for (int i = 0; i < n + offset; ++i)
        number = std::exchange(next, number + next);
    return number;
}

} // namespace sdk
