#pragma once

#include "game/flow/GameTypes.h"
#include "tools/levels/Maker.h"

namespace levels
{

// A board of boards.txt: where its tiles stand, and of which kinds they are. Their faces are dealt later.
struct Drawing
{
    int number = 0;
    std::string name;
    ENumGameMode difficulty = ENumGameMode::Normal; // what the player is told
    int faces = 0;                                  // how many different ones
    float chance = 0; // of clearing it at the first try; the tool comes as near to it as it can
    int width = 0, height = 0;
    Position start;
};

// Throws an error that says what can't be.
std::vector<Drawing> ReadDrawings(const std::string& file);

// Deals faces with which the board can be cleared. None when this seed leads into a corner.
std::optional<Level> Deal(const Drawing& drawing, unsigned seed);

} // namespace levels
