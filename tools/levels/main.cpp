#include "engine/assets/Data.h"
#include "engine/core/Format.h"
#include "engine/host/Files.h"
#include "game/catalogs/LevelData.h"
#include "game/catalogs/Packing.h"
#include "sdk/core/values/Hash.h"
#include "tools/levels/Drawing.h"
#include <algorithm>
#include <functional>
#include <future>
#include <iostream>
#include <stdexcept>

using namespace levels;
using engine::Format;

namespace
{

struct Candidate
{
    Level level;
    float winRate = 0;
};

// Generates up to `count` levels on several threads and rates each with WinRate.
std::vector<Candidate> Try(size_t count, const std::function<std::optional<Level>(unsigned)>& make, int plays,
                           int lookahead)
{
    constexpr size_t partCount = 8;
    std::vector<std::optional<Candidate>> made(count);
    auto makePart = [&](size_t part) {
        for (size_t i = part; i < count; i += partCount)
            if (auto level = make(unsigned(i)))
                made[i] = {*level, WinRate(*level, plays, lookahead)};
    };
    std::vector<std::future<void>> parts;
    for (size_t part = 0; part < partCount; ++part)
        parts.push_back(std::async(std::launch::async, makePart, part));
    for (auto& part : parts)
        part.get();

    std::vector<Candidate> candidates;
    for (auto& candidate : made)
        if (candidate)
            candidates.push_back(*candidate);
    return candidates;
}

auto Nearest(std::vector<Candidate>& candidates, float winRate)
{
    return std::ranges::min_element(
        candidates, {}, [=](const Candidate& candidate) { return std::abs(candidate.winRate - winRate); });
}

void VerifySolution(Board board, const Level& level, const std::string& name)
{
    for (const Step& step : level.solution)
        if (!Play(board, step))
            throw std::runtime_error(name + " can't be played as it was meant");
    if (board.GetTileCount())
        throw std::runtime_error(name + " is not cleared");
}

template <class Record> Record Reread(const std::string& json)
{
    Record record;
    if (auto read = engine::FromJson(json, record); !read || !read.error.empty())
        throw std::runtime_error(read.error);
    return record;
}

// ---- Classic

constexpr int SeqChoices = 3; // levels for each stage of the fixed sequence; the game picks one at random
constexpr const char* shapes[] = {"full", "corners", "full", "waist", "full", "ring", "halves", "diamond"};

ClassicLevelData ToClassic(const Level& level, int grid, const std::string& name, int difficulty, int lv)
{
    ClassicLevelData data;
    data.gridConfig.id = grid;
    data.levelInfo = ClassicLevelInfo{.name = name, .difficulty = difficulty, .lv = lv};
    Board board = BoardOf(level.width, level.height, level.start);
    for (const Piece* piece : board.Pieces())
        data.tiles.push_back({piece->cell.x, piece->cell.y, piece->face + 1});
    return data;
}

// The win rates of the first and the last level of each pool, for a player who compares two moves.
struct WinRates
{
    float seq[2], easy[2], normal[2], hard[2];
};

void MakeClassic(const std::string& folder, const std::string& mode, int grid, Recipe recipe,
                 const WinRates& rates)
{
    std::vector<Recipe> recipes;
    for (int i = 0; i < 960; ++i)
    {
        recipe.shape = shapes[i % 8];
        recipe.slides = 0.1f * float(i % 10);
        recipes.push_back(recipe);
    }
    auto make = [&](unsigned i) { return Make(recipes[i], unsigned(grid) * 1000 + i); };
    std::vector<Candidate> candidates = Try(recipes.size(), make, 200, 2);

    ClassicModeData data{.name = mode,
                         .ver = "26122401",
                         .levelCount = 0,
                         .seqLevels = {},
                         .easyPoolLevels = {},
                         .normalPoolLevels = {},
                         .hardPoolLevels = {}};
    std::vector<Level> made;
    auto take = [&](std::vector<ClassicLevelData>& levels, const std::string& pool, int difficulty, int count,
                    float from, float to) {
        std::cout << mode << " " << pool << ":";
        for (int i = 0; i < count; ++i)
        {
            float winRate = from + (to - from) * float(i) / float(count - 1);
            auto chosen = Nearest(candidates, winRate);
            std::cout << " " << chosen->winRate;
            levels.push_back(ToClassic(chosen->level, grid, Format("{0}_{1}", pool, i + 1), difficulty,
                                       difficulty ? 0 : i / SeqChoices + 1));
            made.push_back(chosen->level);
            candidates.erase(chosen);
            ++data.levelCount;
        }
        std::cout << std::endl;
    };
    take(data.seqLevels, "seq", 0, 12 * SeqChoices, rates.seq[0], rates.seq[1]);
    take(data.easyPoolLevels, "easy", 1, 14, rates.easy[0], rates.easy[1]);
    take(data.normalPoolLevels, "normal", 2, 13, rates.normal[0], rates.normal[1]);
    take(data.hardPoolLevels, "hard", 3, 13, rates.hard[0], rates.hard[1]);

    std::string file = folder + "/classic" + mode + "data.json";
    engine::Files::Write(file, engine::ToJson(data));
    auto read = Reread<ClassicModeData>(*engine::Files::Read(file));
    size_t i = 0;
    for (auto* levels : {&read.seqLevels, &read.easyPoolLevels, &read.normalPoolLevels, &read.hardPoolLevels})
        for (const ClassicLevelData& level : *levels)
        {
            Board board(recipe.width, recipe.height);
            for (const LevelTile& tile : level.tiles)
                board.Add({.cell = {tile.x, tile.y}, .face = tile.st - 1});
            VerifySolution(board, made[i++], mode + " " + level.levelInfo->name);
        }
}

// ---- Journey

constexpr struct
{
    int width, height;
} grids[] = {{}, {6, 8}, {8, 10}, {10, 12}};

int GridOf(const Level& level)
{
    for (int id = 1; id < int(std::size(grids)); ++id)
        if (grids[id].width == level.width && grids[id].height == level.height)
            return id;
    throw std::runtime_error(Format("no grid has {0} x {1} cells", level.width, level.height));
}

// Converts a generated face to the number in level files, from 1. Consecutive faces are far apart in the
// tile style, so they look different, and each level has another offset.
int StOf(int face, int number)
{
    constexpr int faceCount = 36, apart = 13;
    return (face * apart + number * 5) % faceCount + 1;
}

JourneyLevelData ToJourney(const Level& level, const Drawing& drawing)
{
    JourneyLevelData data;
    data.gridConfig.id = GridOf(level);
    data.levelInfo = {
        .name = Format("Level_{0}", drawing.number), .difficulty = int(drawing.difficulty), .gift = 0};
    Board board = BoardOf(level.width, level.height, level.start);
    for (const Piece* piece : board.Pieces())
        if (piece->type == TileType::Normal)
            data.tiles.push_back({piece->cell.x, piece->cell.y, StOf(piece->face, drawing.number)});
        else
            data.obstacles.push_back({piece->cell.x, piece->cell.y, StOf(piece->face, drawing.number),
                                      int(piece->type), piece->param});
    for (int face : level.start.deck)
        data.layeredDeck.push_back(StOf(face, drawing.number));
    return data;
}

void ProveJourney(const std::string& file, const Level& level, const std::string& name)
{
    auto data = Reread<JourneyLevelData>(Unpacked(*engine::Files::Read(file)));
    Position start;
    for (const LevelTile& tile : data.tiles)
        start.pieces.push_back({.cell = {tile.x, tile.y}, .face = tile.st - 1});
    for (const JourneyObstacleData& tile : data.obstacles)
        start.pieces.push_back(
            {.cell = {tile.x, tile.y}, .face = tile.st - 1, .type = TileType(tile.t), .param = tile.p});
    for (int face : data.layeredDeck)
        start.deck.push_back(face - 1);
    VerifySolution(BoardOf(grids[data.gridConfig.id].width, grids[data.gridConfig.id].height, start), level,
                   name);
}

Candidate MakeLevel(const Drawing& drawing)
{
    int lookahead = drawing.difficulty == ENumGameMode::Easy ? 1 : 2; // see WinRate
    auto deal = [&](unsigned i) { return Deal(drawing, unsigned(drawing.number) * 100 + i); };
    std::vector<Candidate> candidates = Try(40, deal, 50, lookahead);
    std::vector<Level> nearest;
    while (nearest.size() < 6 && !candidates.empty())
    {
        auto next = Nearest(candidates, drawing.chance);
        nearest.push_back(next->level);
        candidates.erase(next);
    }
    if (nearest.empty())
        throw std::runtime_error(Format("board {0} can't be cleared", drawing.number));

    // Rate the best candidates again, with more simulated games.
    auto again = [&](unsigned i) { return nearest[i]; };
    candidates = Try(nearest.size(), again, 200, lookahead);
    return *Nearest(candidates, drawing.chance);
}

void MakeJourney(const std::string& folder, const std::string& boards)
{
    std::vector<Drawing> drawings = ReadDrawings(boards);
    LevelCatalogConfig catalog{
        .catalogVersion = "26122301", .levelCount = int(drawings.size()), .levels = {}};
    for (const Drawing& drawing : drawings)
    {
        auto [level, winRate] = MakeLevel(drawing);
        std::cout << drawing.number << " " << drawing.name << ": " << winRate << " for " << drawing.chance
                  << std::endl;

        std::string name = Format("Level_{0}.bytes", drawing.number);
        std::string packed = Packed(engine::ToJson(ToJourney(level, drawing)));
        engine::Files::Write(folder + "/" + name, packed);
        ProveJourney(folder + "/" + name, level, name);
        catalog.levels.push_back({drawing.number, name, sdk::HashOf(packed, 64), (long long)packed.size()});
    }
    engine::Files::Write(folder + "/LevelCatalog.bytes", Packed(engine::ToJson(catalog)));
}

} // namespace

int main(int count, char** words)
{
    std::string folder = count > 1 ? words[1] : ".";
    try
    {
        MakeClassic(folder, "easy", 1, {.width = 6, .height = 8, .faces = 12},
                    {{1, 0.9f}, {1, 0.95f}, {0.95f, 0.91f}, {0.91f, 0.8f}});
        MakeClassic(folder, "normal", 2, {.width = 8, .height = 10, .faces = 20},
                    {{0.98f, 0.87f}, {0.96f, 0.92f}, {0.92f, 0.86f}, {0.86f, 0.74f}});
        MakeClassic(folder, "hard", 3, {.width = 10, .height = 12, .faces = 30},
                    {{0.95f, 0.84f}, {0.93f, 0.87f}, {0.87f, 0.8f}, {0.8f, 0.66f}});
        MakeJourney(folder + "/Levels", count > 2 ? words[2] : "boards.txt");
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
