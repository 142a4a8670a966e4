#pragma once

#include "game/player/GameTypes.h"
#include "tools/levels/Level.h"

namespace levels
{

// A board layout from boards.txt: the positions and types of its tiles. Deal chooses their faces.
struct BoardLayout
{
    int number = 0;
    std::string name;
    ENumGameMode difficulty = ENumGameMode::Normal; // as shown to the player
    int faces = 0;                                  // number of different faces
    float targetWinRate = 0;                        // of the generated level, see WinRate
    int width = 0, height = 0;
    Position start;
};

// Throws std::runtime_error if the file is missing or invalid.
std::vector<BoardLayout> ReadLayouts(const std::string& file);

// Chooses faces with which the board can be cleared. nullopt if this seed runs into a dead end.
std::optional<Level> Deal(const BoardLayout& layout, unsigned seed);

} // namespace levels
