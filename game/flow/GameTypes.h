#pragma once

namespace game
{

enum class ENumGameStyle { Guide, Classic, Journey, Daily };
enum class ENumGameMode { Continue, Easy, Normal, Hard, Guide, SuperHard }; // Continue: whatever was saved

constexpr bool IsHard(ENumGameMode mode)
{
    return mode == ENumGameMode::Hard || mode == ENumGameMode::SuperHard;
}

enum class EStartPath { Play, Continue, Retry, Refresh }; // how a stage was begun
enum class EEndPath { Success, Fail, Exit, OnlyExit };

// The tabs of the menu. Home is Classic.
enum class EMainBarMode { None = 0, Home = 1, Journey = 2, Top = 3, Classic = 5 };

// The times for which a best score is kept.
enum class EModeScoreType { None, Daily, Weekly, Monthly, Yearly, AllTime };

} // namespace game
