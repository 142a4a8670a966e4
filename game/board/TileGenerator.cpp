/*
 * Builds boards from several kinds of level data, mapping the level's tile numbers to faces of the
 * current style. Each generator first settles the faces, then places the pieces through Add, which
 * logs and skips those that don't fit. Level numbers start at 1 and faces at 0, except in classic
 * levels, where the numbers only say which tiles are equal. FallbackStage needs no level data and
 * places its pairs directly.
 */
#include "game/board/TileGenerator.h"

#include "engine/values/Random.h"
#include "framework/core/LogKit.h"
#include "game/board/ConfigManager.h"
#include <algorithm>
#include <map>

namespace game::TileGenerator
{
namespace
{

void Add(Board& board, const Piece& piece)
{
    if (!IsKnown(piece.type))
        LogKit::E("未知的方块类型: " + ToText(piece.type));
    else if (!board.Add(piece))
        LogKit::E(Format("[TileGenerator] GenerateTileList: 创建方块失败，位置无效 ({0},{1})", piece.cell.x,
                         piece.cell.y));
}

// Removes the drawn item, so repeated calls never return the same element twice. `items` must not
// be empty, and the random index has to stay below its size.
template <class Item> Item TakeRandom(std::vector<Item>& items)
{
    auto drawn = items.begin() + Random::Int(0, int(items.size()));
    Item item = *drawn;
    items.erase(drawn);
    return item;
}

// Picks random faces: method[i] different ones from the i-th group of the style.
std::vector<int> PickFaces(const TileStyle& style, const std::vector<int>& method)
{
    std::vector<int> faces;
    for (size_t i = 0; i < std::min(method.size(), style.spriteGroups.size()); ++i)
    {
        std::vector<std::string> names = style.spriteGroups[i].spriteNames;
        for (int count = 0; count < method[i] && !names.empty(); ++count)
        {
            // A name that the style doesn't list uses up a draw without adding a face, so the
            // result can be shorter than the method asks for.
            auto name = std::ranges::find(style.spriteNames, TakeRandom(names));
            if (name != style.spriteNames.end())
                faces.push_back(int(name - style.spriteNames.begin()));
        }
    }
    return faces;
}

} // namespace

Board GenerateTiles(const ModeConfig& config)
{
    Board board(config.gridConfig.gridWidth, config.gridConfig.gridHeight);
    // SpriteType counts from 1: a value of 3 becomes face 2.
    for (const TileData& tile : config.initialTiles)
        Add(board, {.cell = {tile.GridX, tile.GridY}, .face = tile.SpriteType - 1});
    return board;
}

Stage GenerateGuide()
{
    const ModeConfig& config = ConfigManager::Instance().guideModeConfig;
    return {config.gridConfig, GenerateTiles(config), ENumGameMode::Guide, "guide", "", ""};
}

// An unknown mode gets the grid of the easy mode and is reported as Easy. The style must have at
// least one sprite name, since the faces are taken modulo their number.
Stage FallbackStage(ENumGameMode mode)
{
    const ConfigManager& configs = ConfigManager::Instance();
    const ModeConfig* known = configs.GetModeConfig(mode);
    const GridConfig& grid = (known ? *known : configs.easyModeConfig).gridConfig;
    const int faceCount = int(configs.CurrentTileStyle().spriteNames.size());
    Board board(grid.gridWidth, grid.gridHeight);
    int pair = 0;
    // Each pair lies side by side in one row. With a width of 5, pairs fill columns 0-1 and 2-3,
    // and column 4 stays empty. With 3 faces, the fourth pair starts again at face 0.
    for (int y = 0; y < grid.gridHeight; ++y)
        for (int x = 0; x + 1 < grid.gridWidth; x += 2, ++pair)
            for (int column : {x, x + 1})
                board.Add({.cell = {column, y}, .face = pair % faceCount});
    return {grid, board, known ? mode : ENumGameMode::Easy, "spare", "", ""};
}

static void LogStart(const GridConfig& grid)
{
    LogKit::I(Format("[TileGenerator] 开始生成方块 - gridWidth: {0}, gridHeight: {1}", grid.gridWidth,
                     grid.gridHeight));
}

std::optional<Board> GenerateTiles(const ClassicLevelData& level, const GridConfig& grid,
                                   const TileStyle& style)
{
    LogStart(grid);
    if (level.levelInfo)
        LogKit::I("[TileGenerator] GenerateLevelInfo 名称=" + level.levelInfo->name);
    std::vector<int> faces = PickFaces(style, grid.method);
    // First only collects the distinct numbers, so that they can be counted before any face is
    // drawn. Tiles numbered 7, 7 and 9 need two faces.
    std::map<int, int> faceOf; // by LevelTile::st
    for (const LevelTile& tile : level.tiles)
        faceOf[tile.st] = 0;
    if (faceOf.size() > faces.size())
    {
        LogKit::E(Format("[TileGenerator] Classic牌面映射失败：关卡使用{0}种牌面，可用牌面只有{1}种",
                         faceOf.size(), faces.size()));
        return {};
    }
    // The check above guarantees enough faces for TakeRandom. Each number gets a face of its own:
    // from 4, 0 and 11, 7 might get 11 and 9 get 4.
    for (auto& [st, face] : faceOf)
        face = TakeRandom(faces);

    Board board(grid.gridWidth, grid.gridHeight);
    for (const LevelTile& tile : level.tiles)
        Add(board, {.cell = {tile.x, tile.y}, .face = faceOf[tile.st]});
    return board;
}

// Assigns an unused face to each face of the level that the tile style doesn't have.
static std::map<int, int> SubstituteFaces(const JourneyLevelData& level, int faceCount)
{
    // Tiles, obstacles and deck must all be included, or a substitute could equal a face used
    // elsewhere in the level and create false matches.
    std::vector<int> used;
    for (const LevelTile& tile : level.tiles)
        used.push_back(tile.st - 1);
    for (const JourneyObstacleData& tile : level.obstacles)
        used.push_back(tile.st - 1);
    for (int st : level.layeredDeck)
        used.push_back(st - 1);

    // With 5 faces and used = 0, 2, 6, 7, 6, face 6 becomes 1 and 7 becomes 3; the second 6 is
    // already mapped. `free` only moves forward, so no substitute is given out twice. When none is
    // left, the face stays unmapped and keeps its number.
    std::map<int, int> substitutes;
    int free = 0;
    for (int face : used)
    {
        if (face < faceCount || substitutes.contains(face))
            continue;
        while (free < faceCount && std::ranges::find(used, free) != used.end())
            ++free;
        if (free < faceCount)
            substitutes[face] = free++;
        else
            LogKit::E(Format(
                "[TileGenerator] CalculateUnuseSprite: 溢出资源数量超过未使用资源数量，无法重定向 index:{0}",
                face));
    }
    return substitutes;
}

Board GenerateTiles(const JourneyLevelData& level, const GridConfig& grid, int faceCount)
{
    LogStart(grid);
    if (level.obstacles.empty())
        LogKit::I("[TileGenerator] GenerateSpecialTileList: tileList为空");
    else
        LogKit::I(Format("[TileGenerator] 开始生成特殊方块 - count: {0}", level.obstacles.size()));
    const std::map<int, int> substitutes = SubstituteFaces(level, faceCount);
    auto faceOf = [&](int st) {
        auto other = substitutes.find(st - 1);
        return other == substitutes.end() ? st - 1 : other->second;
    };

    Board board(grid.gridWidth, grid.gridHeight);
    for (const LevelTile& tile : level.tiles)
        Add(board, {.cell = {tile.x, tile.y}, .face = faceOf(tile.st)});
    for (const JourneyObstacleData& tile : level.obstacles)
        Add(board,
            {.cell = {tile.x, tile.y}, .face = faceOf(tile.st), .type = TileType(tile.t), .param = tile.p});
    // The deck goes through the same mapping, so its faces still match those on the board.
    std::vector<int> deck;
    for (int st : level.layeredDeck)
        deck.push_back(faceOf(st));
    board.SetLayeredDeck(deck);
    return board;
}

} // namespace game::TileGenerator
