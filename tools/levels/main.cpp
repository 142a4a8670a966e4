#include "engine/assets/Data.h"
#include "engine/core/Format.h"
#include "engine/host/Files.h"
#include "game/catalogs/LevelData.h"
#include "game/catalogs/Packing.h"
#include "tools/levels/Maker.h"
#include <algorithm>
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
    float kindness = 0;
};

// Makes a level from each of these recipes, with a seed of its own, on all processors.
std::vector<Candidate> Try(const std::vector<Recipe>& recipes, unsigned seed)
{
    constexpr size_t partCount = 8;
    std::vector<std::optional<Candidate>> made(recipes.size());
    auto makePart = [&](size_t part) {
        for (size_t i = part; i < recipes.size(); i += partCount)
            if (auto level = Make(recipes[i], seed + unsigned(i)))
                made[i] = {*level, Kindness(*level, 100)};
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

auto Nearest(std::vector<Candidate>& candidates, float kindness)
{
    return std::ranges::min_element(
        candidates, {}, [=](const Candidate& candidate) { return std::abs(candidate.kindness - kindness); });
}

void Prove(Board board, const Level& level, const std::string& name)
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

void MakeClassic(const std::string& folder, const std::string& mode, int grid, Recipe recipe)
{
    std::vector<Recipe> recipes;
    for (int i = 0; i < 480; ++i)
    {
        recipe.shape = shapes[i % 8];
        recipe.slides = 0.1f * float(i % 10);
        recipe.fill = 1;
        recipes.push_back(recipe);
    }
    std::vector<Candidate> candidates = Try(recipes, unsigned(grid) * 1000);

    ClassicModeData data{.name = mode,
                         .ver = "26070801",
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
            float kindness = from + (to - from) * float(i) / float(count - 1);
            auto chosen = Nearest(candidates, kindness);
            std::cout << " " << chosen->kindness;
            levels.push_back(ToClassic(chosen->level, grid, Format("{0}_{1}", pool, i + 1), difficulty,
                                       difficulty ? 0 : i + 1));
            made.push_back(chosen->level);
            candidates.erase(chosen);
            ++data.levelCount;
        }
        std::cout << std::endl;
    };
    take(data.seqLevels, "seq", 0, 12, 1, 0.85f);
    take(data.easyPoolLevels, "easy", 1, 14, 1, 0.95f);
    take(data.normalPoolLevels, "normal", 2, 13, 0.94f, 0.85f);
    take(data.hardPoolLevels, "hard", 3, 13, 0.84f, 0.65f);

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
            Prove(board, made[i++], mode + " " + level.levelInfo->name);
        }
}

// ---- Journey

constexpr struct
{
    int width, height;
} grids[] = {{}, {6, 8}, {8, 10}, {10, 12}};

struct Plan
{
    Recipe recipe;
    int grid = 1, difficulty = 1;
    float kindness = 0.95f; // as near to it as can be found
};

Plan PlanOf(int number)
{
    Plan plan;
    if (number > 12)
        plan.difficulty = 2, plan.kindness = 0.9f;
    if (number > 12 && number % 7 == 0)
        plan.difficulty = 3, plan.kindness = 0.6f;
    if (number == 40 || number == 60)
        plan.difficulty = 5, plan.kindness = 0.35f;
    plan.grid = number <= 8    ? 1
                : number <= 30 ? 1 + number % 2
                               : 2 + (number % 3 == 0 || plan.difficulty == 5);

    Recipe& recipe = plan.recipe;
    recipe.width = grids[plan.grid].width;
    recipe.height = grids[plan.grid].height;
    recipe.faces = number < 4 ? 6 + number : 8 + 6 * plan.grid;
    recipe.fill = number < 3 ? 0.6f : 1;
    recipe.slides = std::min(0.1f * float(number / 3), 0.7f);
    recipe.shape = shapes[number % 8];

    // Each kind comes alone at first, for two levels, and then now and then with others.
    constexpr struct
    {
        int first, amount;
        int Recipe::* member;
    } kinds[] = {{3, 2, &Recipe::obstacles}, {5, 2, &Recipe::puzzles}, {10, 2, &Recipe::locks},
                 {16, 1, &Recipe::links},    {22, 1, &Recipe::magic},  {28, 2, &Recipe::layers}};
    for (const auto& kind : kinds)
        if (number >= kind.first && number < kind.first + 2)
        {
            recipe.*kind.member = kind.amount * (plan.grid + 1);
            return plan;
        }
    for (int i = 0; i < 6; ++i)
        if (number > kinds[i].first &&
            (std::mt19937(unsigned(number * 6 + i))() % 5 < 2 || plan.difficulty >= 3))
            recipe.*kinds[i].member = kinds[i].amount * plan.grid;
    return plan;
}

// Counted from 1. Neighbours in the maker's count look as different as can be, and each level begins elsewhere.
int StOf(int face, int number)
{
    constexpr int faceCount = 36, apart = 13;
    return (face * apart + number * 5) % faceCount + 1;
}

JourneyLevelData ToJourney(const Level& level, int number, const Plan& plan)
{
    JourneyLevelData data;
    data.gridConfig.id = plan.grid;
    data.levelInfo = {.name = Format("Level_{0}", number), .difficulty = plan.difficulty, .gift = 0};
    Board board = BoardOf(level.width, level.height, level.start);
    for (const Piece* piece : board.Pieces())
        if (piece->type == TileType::Normal)
            data.tiles.push_back({piece->cell.x, piece->cell.y, StOf(piece->face, number)});
        else
            data.obstacles.push_back(
                {piece->cell.x, piece->cell.y, StOf(piece->face, number), int(piece->type), piece->param});
    for (int face : level.start.deck)
        data.layeredDeck.push_back(StOf(face, number));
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
    Prove(BoardOf(grids[data.gridConfig.id].width, grids[data.gridConfig.id].height, start), level, name);
}

void MakeJourney(const std::string& folder)
{
    LevelCatalogConfig catalog{.catalogVersion = "26062601", .levelCount = 60, .levels = {}};
    for (int number = 1; number <= 60; ++number)
    {
        Plan plan = PlanOf(number);
        auto candidates = Try(std::vector(48, plan.recipe), unsigned(number) * 100);
        if (candidates.empty())
            throw std::runtime_error(Format("nothing comes of level {0}", number));
        auto best = Nearest(candidates, plan.kindness);
        std::cout << number << ": " << candidates.size() << " tries, " << best->kindness << " for "
                  << plan.kindness << std::endl;

        std::string name = Format("Level_{0}.bytes", number);
        std::string packed = Packed(engine::ToJson(ToJourney(best->level, number, plan)));
        engine::Files::Write(folder + "/" + name, packed);
        ProveJourney(folder + "/" + name, best->level, name);
        catalog.levels.push_back({number, name, HashOf(packed, 64), (long long)packed.size()});
    }
    engine::Files::Write(folder + "/LevelCatalog.bytes", Packed(engine::ToJson(catalog)));
}

} // namespace

int main(int count, char** words)
{
    std::string folder = count > 1 ? words[1] : ".";
    try
    {
        MakeClassic(folder, "easy", 1, {.width = 6, .height = 8, .faces = 12});
        MakeClassic(folder, "normal", 2, {.width = 8, .height = 10, .faces = 20});
        MakeClassic(folder, "hard", 3, {.width = 10, .height = 12, .faces = 30});
        MakeJourney(folder + "/Levels");
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
