/*
 * Reads game time, real time and frame data from the scheduler, and turns Unix milliseconds into
 * calendar dates and text. Once SetUnixMs has set a start, UnixMs counts on from it with the real
 * time and no longer asks the system clock.
 */
#include "engine/tasks/Clock.h"
#include "tasks/Scheduler.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <iomanip>
#include <sstream>

namespace engine
{

double Clock::Game()
{
    return TheScheduler().game.now;
}

double Clock::Real()
{
    return TheScheduler().real.now;
}

long Clock::FrameNumber()
{
    return TheScheduler().frameNumber;
}

float Clock::FrameSeconds()
{
    return TheScheduler().frameSeconds;
}

void Clock::SetSpeed(float speed)
{
    TheScheduler().speed = std::max(0.f, speed);
}

long long Clock::UnixMs()
{
    if (const auto& start = TheScheduler().unixStart)
        return *start + std::llround(Real() * 1000);
    return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now())
        .time_since_epoch()
        .count();
}

void Clock::SetUnixMs(long long now)
{
    // Stores the Unix time at which Real() was 0: with now = 10000 and Real() = 2.5 that is 7500,
    // so a second later UnixMs gives 11000.
    TheScheduler().unixStart = now - std::llround(Real() * 1000);
}

static std::time_t SecondsOf(long long unixMs)
{
    // Rounds down before 1970 too: -1 ms is in second -1, not 0.
    return std::chrono::floor<std::chrono::seconds>(std::chrono::milliseconds(unixMs)).count();
}

std::tm Clock::Local(long long unixMs)
{
    const std::time_t seconds = SecondsOf(unixMs);
    tzset(); // the time zone may have changed
    std::tm local{};
    localtime_r(&seconds, &local);
    return local;
}

std::tm Clock::Utc(long long unixMs)
{
    const std::time_t seconds = SecondsOf(unixMs);
    std::tm utc{};
    gmtime_r(&seconds, &utc);
    return utc;
}

std::string Clock::FormatDate(const char* pattern, const std::tm& date)
{
    std::ostringstream text;
    text << std::put_time(&date, pattern);
    return text.str();
}

} // namespace engine
