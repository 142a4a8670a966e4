#pragma once

#include "engine/core/Later.h"
#include "game/board/BoardConfigs.h"
#include "game/board/rules/Board.h"
#include "game/catalogs/LevelData.h"
#include "game/flow/InGameData.h"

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

// The stage that a game has come to. When its level can't be used, which is logged, another one that can.
Later<Stage> GenerateStage(InGameData game);

// Levels only say which tiles are alike; their faces are drawn by lot. None when there aren't enough faces.
std::optional<Board> GenerateTiles(const ClassicLevelData& level, const GridConfig& grid,
                                   const TileStyle& style);

// Faces that the style doesn't have are replaced by some that the level doesn't use.
Board GenerateTiles(const JourneyLevelData& level, const GridConfig& grid, int faceCount);

} // namespace game::TileGenerator
