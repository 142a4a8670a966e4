#pragma once

namespace game
{

enum class ENumGameStyle { Guide, Classic, Journey, Daily };
enum class ENumGameMode { Continue, Easy, Normal, Hard, Guide, SuperHard }; // Continue: as in the saved game

constexpr bool IsHard(ENumGameMode mode)
{
    return mode == ENumGameMode::Hard || mode == ENumGameMode::SuperHard;
}

enum class EStartPath { Play, Continue, Retry, Refresh }; // how a stage was started
enum class EEndPath { Success, Fail, Exit, OnlyExit };

// Tabs of the main menu. Home is an alias of Classic.
enum class EMainBarMode { None = 0, Home = 1, Journey = 2, Top = 3, Classic = 5 };

// The periods for which top scores are kept.
enum class EModeScoreType { None, Daily, Weekly, Monthly, Yearly, AllTime };

} // namespace game
