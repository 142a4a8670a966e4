#pragma once

namespace game
{

// The kinds of game. Classic: one stage after the other until no move is left, for a top score. Journey:
// numbered levels, with gifts between them; a level is a stage, too. Guide: the tutorial. Daily: not used.
enum class ENumGameStyle { Guide, Classic, Journey, Daily };

// The difficulty. Continue: as in the saved game.
enum class ENumGameMode { Continue, Easy, Normal, Hard, Guide, SuperHard };

constexpr bool IsHard(ENumGameMode mode)
{
    return mode == ENumGameMode::Hard || mode == ENumGameMode::SuperHard;
}

// How a stage was started. Retry: again after a loss. Refresh: started over from the pause menu.
enum class EStartPath { Play, Continue, Retry, Refresh };

// How a stage or game ended. GameLogic::EndGame saves the game for Exit and OnlyExit, and reports only Exit.
enum class EEndPath { Success, Fail, Exit, OnlyExit };

// Tabs of the main menu. Home is an alias of Classic.
enum class EMainBarMode { None = 0, Home = 1, Journey = 2, Top = 3, Classic = 5 };

// The periods for which top scores are kept.
enum class EModeScoreType { None, Daily, Weekly, Monthly, Yearly, AllTime };

} // namespace game
