#pragma once

#include "game/board/BoardConfigs.h"
#include "game/catalogs/LevelData.h"
#include "game/player/GameTypes.h"
#include "game/rules/Board.h"
#include <optional>

// Creates boards from level data. Tiles that Board::Add rejects are logged and skipped.
namespace game::TileGenerator
{

// A stage that is ready to play, and where its level came from.
struct Stage
{
    GridConfig grid;
    Board board;
    ENumGameMode mode;
    std::string name, poolName, configVersion;
};

// The fixed board of a mode, from ModeConfig::initialTiles.
Board GenerateTiles(const ModeConfig& config);

// The tutorial stage, which is the same for every player.
Stage GenerateGuide();

// Fallback when a level can't be loaded or played: a board of adjacent pairs, which can always be cleared.
Stage FallbackStage(ENumGameMode mode);

// Classic levels only define which tiles match; the faces are random. nullopt if there are too few faces.
std::optional<Board> GenerateTiles(const ClassicLevelData& level, const GridConfig& grid,
                                   const TileStyle& style);

// Faces that the style doesn't have (from `faceCount` on) are replaced by ones that the level doesn't use.
Board GenerateTiles(const JourneyLevelData& level, const GridConfig& grid, int faceCount);

} // namespace game::TileGenerator
