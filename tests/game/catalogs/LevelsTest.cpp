/*
 * Shows by play that the levels of the game can be cleared. The boards are collected first, from
 * journey levels 1 to 120 and from the level lists of three classic modes, and then played at
 * random until they are empty once. Loading needs player.Wait to let the requests finish; the
 * games afterwards work on copies of the boards and are shared among eight threads.
 */
#include "engine/assets/Assets.h"
#include "game/board/ConfigManager.h"
#include "game/board/TileGenerator.h"
#include "game/catalogs/Catalogs.h"
#include "kit/Player.h"
#include <future>
#include <gtest/gtest.h>
#include <random>

namespace game
{
namespace
{

using namespace engine;

// Plays up to 300 random games until one clears the board.
bool CanBeCleared(const Board& start)
{
    // The fixed seed makes a result repeatable. True is proof, but false only means that 300
    // random games found no way.
    std::mt19937 chance(1);
    for (int play = 0; play < 300; ++play)
    {
        Board board = start;
        for (bool isOver = false; !isOver;)
        {
            auto pieces = board.Pieces();
            isOver = true;
            // Begins at a random piece and goes round: with 10 pieces and a start at 8, the order
            // is 8, 9, 0, 1. The game is over when no piece has a move that can be played.
            for (size_t i = 0, first = chance(); i < pieces.size() && isOver; ++i)
                if (auto move = board.FindMove(*pieces[(first + i) % pieces.size()]))
                    isOver = !board.Play(*move);
        }
        if (board.GetTileCount() == 0)
            return true;
    }
    return false;
}

TEST(LevelsTest, EachCanBeCleared)
{
    Player player;
    Assets::AddFolder("../../assets");
    std::vector<std::pair<std::string, Board>> boards;
    for (int number = 1; number <= 120; ++number)
    {
        auto level = JourneyLevelCatalogLogic::EnsureLevelDataAsync(number);
        player.Wait(0.1f);
        ASSERT_TRUE(level.Result().value_or(nullptr)) << number;
        const JourneyLevelData& data = **level.Result();
        const GridConfig* grid = ConfigManager::Instance().GetGridConfigById(data.gridConfig.id);
        ASSERT_TRUE(grid);
        Board board = TileGenerator::GenerateTiles(data, *grid, 36);
        // A tile or obstacle that found no place on the board would make this count smaller.
        EXPECT_EQ(board.Pieces().size(), data.tiles.size() + data.obstacles.size());
        boards.emplace_back(data.levelInfo.name, board);
    }
    for (ENumGameMode mode : {ENumGameMode::Easy, ENumGameMode::Normal, ENumGameMode::Hard})
    {
        auto all = ClassicLevelCatalogLogic::EnsureClassicDataAsync(mode);
        player.Wait(0.1f);
        ASSERT_TRUE(all.Result().value_or(nullptr));
        const ClassicModeData& data = **all.Result();
        const GridConfig& grid = ConfigManager::Instance().GetModeConfig(mode)->gridConfig;
        for (auto* levels :
             {&data.seqLevels, &data.easyPoolLevels, &data.normalPoolLevels, &data.hardPoolLevels})
            for (const ClassicLevelData& level : *levels)
            {
                Board board(grid.gridWidth, grid.gridHeight);
                for (const LevelTile& tile : level.tiles)
                    EXPECT_TRUE(board.Add({.cell = {tile.x, tile.y}, .face = tile.st}));
                boards.emplace_back(data.name + " " + level.levelInfo->name, board);
            }
    }

    // The futures of std::async wait in their destructors, and parts is destroyed before boards,
    // so the threads can't outlive the boards. Part 3 plays boards 3, 11, 19 and so on, so none is
    // played twice.
    std::vector<std::future<void>> parts;
    for (size_t part = 0; part < 8; ++part)
        parts.push_back(std::async(std::launch::async, [&boards, part] {
            for (size_t i = part; i < boards.size(); i += 8)
                EXPECT_TRUE(CanBeCleared(boards[i].second)) << boards[i].first;
        }));
}

} // namespace
} // namespace game
