#pragma once

#include <ctime>
#include <string>

// Game time, real time and wall clock. Only Scene::Frame advances the first two, so tests control them.
namespace engine::Clock
{

double Game(); // in seconds; after a co_await, the exact time at which the wait was due
double Real(); // in seconds; also runs while the game is paused, slowed down or hidden
long FrameNumber();
float FrameSeconds(); // game time of the current frame (delta time)

// Time scale of the game time; 1 is normal. 0 pauses the game and all animations, so screens and popups that
// fade in stay invisible until it goes on.
void SetSpeed(float speed);

long long UnixMs();            // wall clock, in milliseconds since 1970 (UTC)
void SetUnixMs(long long now); // sets the wall clock, which then advances with Real()
std::tm Local(long long unixMs);
std::tm Utc(long long unixMs);
std::string FormatDate(const char* pattern, const std::tm& date); // strftime format, such as "%Y-%m-%d"

} // namespace engine::Clock
