#pragma once

#include "game/board/BoardConfigs.h"
#include "game/board/rules/Board.h"
#include "game/catalogs/LevelData.h"
#include "game/flow/GameTypes.h"
#include <optional>

// Makes boards from levels. A tile that can't stand where it should is logged and left out.
namespace game::TileGenerator
{

// A stage before its first move.
struct Stage
{
    GridConfig grid;
    Board board;
    ENumGameMode mode;
    std::string name, poolName, configVersion;
};

// The fixed board of a mode.
Board GenerateTiles(const ModeConfig& config);

// The tutorial's, which is the same for every player.
Stage GenerateGuide();

// Twins side by side, so that the player can go on whatever has become of the level.
Stage SpareStage(ENumGameMode mode);

// Levels only say which tiles are alike; their faces are drawn by lot. None when there aren't enough faces.
std::optional<Board> GenerateTiles(const ClassicLevelData& level, const GridConfig& grid,
                                   const TileStyle& style);

// Faces that the style doesn't have are replaced by some that the level doesn't use.
Board GenerateTiles(const JourneyLevelData& level, const GridConfig& grid, int faceCount);

} // namespace game::TileGenerator
