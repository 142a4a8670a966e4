/*
 * Generates the level files for Classic and the Journey from one list of layouts. Both take the
 * same path: deal many candidates, rate them by simulation, choose those nearest to the wanted win
 * rate, then convert and write them. Each level file is read back after writing, and the solution
 * is replayed on the board that it describes. The first error ends the run with exit code 1, and
 * files written until then remain.
 */
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "game/board/ConfigManager.h"
#include "game/catalogs/Gzip.h"
#include "game/catalogs/LevelFiles.h"
#include "sdk/core/values/Hash.h"
#include "tools/levels/BoardLayout.h"
#include <algorithm>
#include <cmath>
#include <functional>
#include <future>
#include <iostream>
#include <stdexcept>

using namespace levels;
using engine::Format;

namespace
{

// The game uses these levels until it has downloaded a higher version.
constexpr const char* LevelVersion = "26122402";

struct Candidate
{
    Level level;
    float winRate = 0;
    // This is the index passed to `make`. MakeClassic finds the layout again with seed %
    // layouts.size().
    size_t seed = 0; // with which it was generated
};

// Generates up to `count` levels on several threads and rates each with WinRate.
std::vector<Candidate> MakeCandidates(size_t count, const std::function<std::optional<Level>(unsigned)>& make,
                                      int plays, int lookahead)
{
    constexpr size_t partCount = 8;
    std::vector<std::optional<Candidate>> generated(count);
    // Part 3 makes the candidates 3, 11, 19 and so on. Each part writes only to its own elements
    // and the vector keeps its size, so no lock is needed. `make` runs on several threads at once
    // and must allow that.
    auto makePart = [&](size_t part) {
        for (size_t i = part; i < count; i += partCount)
            if (auto level = make(unsigned(i)))
                generated[i] = {*level, WinRate(*level, plays, lookahead), i};
    };
    std::vector<std::future<void>> parts;
    for (size_t part = 0; part < partCount; ++part)
        parts.push_back(std::async(std::launch::async, makePart, part));
    // Waits for the threads, which refer to local variables, and passes on an exception thrown in
    // one of them.
    for (auto& part : parts)
        part.get();

    // Keeps the order of the indices, so the result doesn't depend on which thread ends first.
    std::vector<Candidate> candidates;
    for (auto& candidate : generated)
        if (candidate)
            candidates.push_back(*candidate);
    return candidates;
}

// Returns the end iterator for an empty list, so callers make sure that there is a candidate. On a
// tie the first one wins.
auto Nearest(std::vector<Candidate>& candidates, float winRate)
{
    return std::ranges::min_element(
        candidates, {}, [=](const Candidate& candidate) { return std::abs(candidate.winRate - winRate); });
}

// Plays on its own copy of the board. Each step must be possible, and no tile may be left after
// the last one.
void VerifySolution(Board board, const Level& level, const std::string& name)
{
    for (const Step& step : level.solution)
        if (!Play(board, step))
            throw std::runtime_error(name + " has an invalid solution");
    if (board.GetTileCount())
        throw std::runtime_error(name + " is not cleared");
}

// ---- Classic

constexpr int SeqChoices = 3; // levels for each stage of the fixed sequence; the game picks one at random

// The layouts of the Journey that fill at least half of the grid, with normal tiles only.
std::vector<BoardLayout> ClassicLayouts(std::vector<BoardLayout> layouts, const GridConfig& grid)
{
    // The predicate converts the layout before it judges it, as only the remaining tiles count: a
    // grid of 6 x 8 cells needs 24 of them. Reducing a piece to its cell drops its type and param,
    // so the deck is cleared too, as no layered tile is left to use it.
    std::erase_if(layouts, [&](BoardLayout& layout) {
        std::vector<Piece>& pieces = layout.start.pieces;
        std::erase_if(pieces, [](const Piece& piece) { return piece.type == TileType::Obstacle; });
        for (Piece& piece : pieces)
            piece = {.cell = piece.cell};
        layout.start.deck.clear();
        return layout.width != grid.gridWidth || int(pieces.size()) * 2 < grid.gridWidth * grid.gridHeight;
    });
    return layouts;
}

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

// `generated` has the levels in the order of the file.
void VerifyClassic(const std::string& file, const std::vector<Level>& generated)
{
    const auto data = ParseJsonOrThrow<ClassicModeData>(*engine::Files::Read(file));
    auto next = generated.begin();
    // These lists must be in the order in which MakeClassic fills them, because `next` walks
    // through `generated` alongside. ToClassic stores no solution, so it comes from there.
    for (auto* levels :
         {&data->seqLevels, &data->easyPoolLevels, &data->normalPoolLevels, &data->hardPoolLevels})
        for (const ClassicLevelData& level : *levels)
        {
            Board board(next->width, next->height);
            for (const LevelTile& tile : level.tiles)
                board.Add({.cell = {tile.x, tile.y}, .face = tile.st - 1});
            VerifySolution(board, *next++, data->name + " " + level.levelInfo->name);
        }
}

// The win rates of the first and the last level of each pool, for a player who compares two moves.
struct WinRates
{
    float seq[2], easy[2], normal[2], hard[2];
};

void MakeClassic(const std::string& folder, ENumGameMode mode, int faces, const WinRates& rates,
                 const std::vector<BoardLayout>& journeyLayouts)
{
    const std::string name = engine::ToLowerAscii(engine::ToText(mode));
    const GridConfig& grid = ConfigManager::Instance().GetModeConfig(mode)->gridConfig;
    const std::vector<BoardLayout> layouts = ClassicLayouts(journeyLayouts, grid);
    // With 40 layouts and 12 faces, seed 90 takes layout 10 with 12 - 2 = 10 faces; the fewest are
    // 7. The layout is copied before the change because other threads read `layouts` at the same
    // time.
    auto deal = [&](unsigned seed) {
        BoardLayout layout = layouts[seed % layouts.size()];
        layout.faces = faces - int(seed / layouts.size()) % (faces / 2); // varies between half and all
        return Deal(layout, seed);
    };
    // Without a suitable layout no seed is tried, as `deal` would divide by 0. `fill` then reports
    // the problem.
    std::vector<Candidate> candidates = MakeCandidates(layouts.empty() ? 0 : 600, deal, 200, 2);

    ClassicModeData data{.name = name, .ver = LevelVersion};
    std::vector<Level> generated;
    // The pools share the candidates. A chosen one is removed, so it isn't used twice, and earlier
    // pools choose from more than later ones.
    auto fill = [&](std::vector<ClassicLevelData>& levels, const std::string& pool, int difficulty, int count,
                    const float(&winRates)[2]) {
        std::cout << name << " " << pool << ":";
        std::vector<int> uses(layouts.size());
        for (int i = 0; i < count; ++i)
        {
            if (candidates.empty())
                throw std::runtime_error("too few boards are suitable for Classic's grid of " + name);
            // `count` must be above 1. In a pool of 13 levels from 0.92 to 0.83, the seventh is 6
            // / 12 of the way and aims at 0.875.
            const float winRate = std::lerp(winRates[0], winRates[1], float(i) / float(count - 1));
            // Each use of a layout in this pool weighs like a distance of 0.02. A level that is
            // 0.01 off but whose layout was used twice (0.05) loses to one of an unused layout
            // that is 0.03 off.
            auto chosen = std::ranges::min_element(candidates, {}, [&](const Candidate& candidate) {
                return std::abs(candidate.winRate - winRate) +
                       0.02f * float(uses[candidate.seed % layouts.size()]); // so that the layouts vary
            });
            std::cout << " " << chosen->winRate;
            ++uses[chosen->seed % layouts.size()];
            // In the sequence, the first three levels get lv 1 and the last three of 36 get lv 12.
            // Levels of the pools get 0.
            levels.push_back(ToClassic(chosen->level, int(mode), Format("{0}_{1}", pool, i + 1), difficulty,
                                       difficulty ? 0 : i / SeqChoices + 1));
            generated.push_back(chosen->level);
            candidates.erase(chosen);
            ++data.levelCount;
        }
        std::cout << std::endl;
    };
    fill(data.seqLevels, "seq", 0, 12 * SeqChoices, rates.seq);
    fill(data.easyPoolLevels, "easy", 1, 14, rates.easy);
    fill(data.normalPoolLevels, "normal", 2, 13, rates.normal);
    fill(data.hardPoolLevels, "hard", 3, 13, rates.hard);

    const std::string file = folder + "/classic" + name + "data.json";
    engine::Files::Write(file, engine::ToJson(data));
    VerifyClassic(file, generated);
}

// ---- Journey

int GridOf(const Level& level)
{
    const std::vector<GridConfig>& grids = ConfigManager::Instance().gridConfigs;
    for (size_t id = 1; id < grids.size(); ++id)
        if (grids[id].gridWidth == level.width && grids[id].gridHeight == level.height)
            return int(id);
    throw std::runtime_error(Format("no grid has {0} x {1} cells", level.width, level.height));
}

// Converts a generated face to the number in level files, from 1. Consecutive faces are far apart in the
// tile style, so they look different, and each level has another offset.
int StOf(int face, int number)
{
    constexpr int faceCount = 36, apart = 13;
    // For level 24, the faces 0, 1 and 2 become 13, 26 and 3. As 13 and 36 have no common divisor,
    // different faces stay different as long as all are below 36, including up to four that arrows
    // add.
    return (face * apart + number * 5) % faceCount + 1;
}

JourneyLevelData ToJourney(const Level& level, const BoardLayout& layout)
{
    JourneyLevelData data;
    data.gridConfig.id = GridOf(level);
    data.levelInfo = {.name = Format("Level_{0}", layout.number), .difficulty = int(layout.difficulty)};
    Board board = BoardOf(level.width, level.height, level.start);
    for (const Piece* piece : board.Pieces())
        if (piece->type == TileType::Normal)
            data.tiles.push_back({piece->cell.x, piece->cell.y, StOf(piece->face, layout.number)});
        else
            data.obstacles.push_back({piece->cell.x, piece->cell.y, StOf(piece->face, layout.number),
                                      int(piece->type), piece->param});
    // The deck needs the same conversion as the tiles, or uncovered faces would no longer match
    // them.
    for (int face : level.start.deck)
        data.layeredDeck.push_back(StOf(face, layout.number));
    return data;
}

void VerifyJourney(const std::string& file, const Level& level, const std::string& name)
{
    const auto data = ParseJsonOrThrow<JourneyLevelData>(GzipDecompress(*engine::Files::Read(file)));
    Position start;
    for (const LevelTile& tile : data->tiles)
        start.pieces.push_back({.cell = {tile.x, tile.y}, .face = tile.st - 1});
    for (const JourneyObstacleData& tile : data->obstacles)
        start.pieces.push_back(
            {.cell = {tile.x, tile.y}, .face = tile.st - 1, .type = TileType(tile.t), .param = tile.p});
    for (int face : data->layeredDeck)
        start.deck.push_back(face - 1);
    const GridConfig& grid = *ConfigManager::Instance().GetGridConfigById(data->gridConfig.id);
    // The solution still applies although the faces have other numbers and the pieces another
    // order, since its steps name cells.
    VerifySolution(BoardOf(grid.gridWidth, grid.gridHeight, start), level, name);
}

Candidate MakeLevel(const BoardLayout& layout)
{
    int lookahead = layout.difficulty == ENumGameMode::Easy ? 1 : 2; // see WinRate
    // Board 24 uses the seeds 2400 to 2599. Their last digit sets the share of slides in
    // FaceAssigner, so each of the ten shares is tried 20 times.
    auto deal = [&](unsigned i) { return Deal(layout, unsigned(layout.number) * 100 + i); };
    std::vector<Candidate> candidates = MakeCandidates(200, deal, 50, lookahead);
    std::vector<Level> nearest;
    while (nearest.size() < 6 && !candidates.empty())
    {
        auto next = Nearest(candidates, layout.targetWinRate);
        nearest.push_back(next->level);
        candidates.erase(next);
    }
    if (nearest.empty())
        throw std::runtime_error(Format("board {0} can't be cleared", layout.number));

    // Rate the best candidates again, with more simulated games.
    auto again = [&](unsigned i) { return nearest[i]; };
    // With 50 games a rate has steps of 0.02, and the nearest of many candidates may be there by
    // chance. 400 games give steps of 0.0025.
    candidates = MakeCandidates(nearest.size(), again, 400, lookahead);
    return *Nearest(candidates, layout.targetWinRate);
}

void MakeJourney(const std::string& folder, const std::vector<BoardLayout>& layouts)
{
    LevelCatalogConfig catalog{.catalogVersion = LevelVersion, .levelCount = int(layouts.size())};
    for (const BoardLayout& layout : layouts)
    {
        const auto [level, winRate, seed] = MakeLevel(layout);
        std::cout << layout.number << " " << layout.name << ": " << winRate << " for " << layout.targetWinRate
                  << std::endl;

        std::string name = Format("Level_{0}.bytes", layout.number);
        std::string packed = GzipCompress(engine::ToJson(ToJourney(level, layout)));
        engine::Files::Write(folder + "/" + name, packed);
        VerifyJourney(folder + "/" + name, level, name);
        // Hash and size are those of the compressed bytes, exactly as written to the file.
        catalog.levels.push_back({layout.number, name, sdk::HashOf(packed, 64), (long long)packed.size()});
    }
    // The catalog comes last, so an error in one of the levels keeps it from being written.
    engine::Files::Write(folder + "/LevelCatalog.bytes", GzipCompress(engine::ToJson(catalog)));
}

} // namespace

int main(int argc, char** argv)
{
    std::string folder = argc > 1 ? argv[1] : ".";
    engine::Assets::AddFolder(ASSETS_FOLDER);
    try
    {
        const std::vector<BoardLayout> layouts = ReadLayouts(argc > 2 ? argv[2] : "boards.txt");
        // The ranges are for the sequence and then the easy, normal and hard pool. The normal and
        // the hard pool start at the rate where the pool before them ends.
        MakeClassic(folder, ENumGameMode::Easy, 12, {{1, 0.91f}, {1, 0.95f}, {0.95f, 0.92f}, {0.92f, 0.83f}},
                    layouts);
        MakeClassic(folder, ENumGameMode::Normal, 20,
                    {{1, 0.89f}, {0.98f, 0.94f}, {0.94f, 0.88f}, {0.88f, 0.8f}}, layouts);
        MakeClassic(folder, ENumGameMode::Hard, 30,
                    {{0.94f, 0.8f}, {0.92f, 0.85f}, {0.85f, 0.78f}, {0.78f, 0.62f}}, layouts);
        MakeJourney(folder + "/Levels", layouts);
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
