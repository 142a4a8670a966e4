/*
 * Times four operations of the board: counting what is left, searching for hints, one step of a
 * drag, and saving to JSON. They share one board generator, and the first three run on both plain
 * and linked tiles.
 */
#include "engine/assets/Data.h"
#include "game/rules/Board.h"
#include <algorithm>
#include <benchmark/benchmark.h>
#include <random>

// Benchmarks of the rules on the largest board, filled with tiles of which hardly any form a pair.
namespace game
{
namespace
{

enum Kind { Plain, Linked };

// The fixed seed gives the same board in each run. Both kinds draw the same random numbers, so
// they differ in type and param alone. About one cell in twelve stays empty.
Board FullBoard(Kind kind)
{
    std::mt19937 chance(3);
    Board board(10, 12);
    for (int x = 0; x < 10; ++x)
        for (int y = 0; y < 12; ++y)
            if (chance() % 12)
                board.Add({.cell = {x, y},
                           .face = int(chance() % 60),
                           .type = kind == Linked ? TileType::Link : TileType::Normal,
                           .param = kind == Linked ? 1 + x / 2 + y / 2 * 5 : 0});
    return board;
}

void GameOverTest(benchmark::State& state)
{
    Board board = FullBoard(Kind(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(board.CheckLeftCount());
}
BENCHMARK(GameOverTest)->Arg(Plain)->Arg(Linked)->Unit(benchmark::kMicrosecond);

void HintSearch(benchmark::State& state)
{
    Board board = FullBoard(Kind(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(board.FindMoves(5));
}
BENCHMARK(HintSearch)->Arg(Plain)->Arg(Linked)->Unit(benchmark::kMicrosecond);

void DragStep(benchmark::State& state)
{
    Board board = FullBoard(Kind(state.range(0)));
    auto pieces = board.Pieces();
    // Picks a piece that can move left and takes more than three pieces along, so the step has
    // real work. The board must contain one, so check this when changing the seed or the size.
    const Piece& piece = **std::ranges::find_if(pieces, [&](const Piece* one) {
        Slide slide = board.FindSlide(*one, TileDirection::Left);
        return slide.maxDistance > 0 && slide.pieces.size() > 3;
    });
    for (auto _ : state)
    {
        Slide slide = board.FindSlide(piece, TileDirection::Left);
        benchmark::DoNotOptimize(board.FindMatchesAfter(slide, slide.maxDistance));
    }
}
BENCHMARK(DragStep)->Arg(Plain)->Arg(Linked)->Unit(benchmark::kMicrosecond);

void SavedBoard(benchmark::State& state)
{
    Board board = FullBoard(Plain);
    for (auto _ : state)
        benchmark::DoNotOptimize(engine::ToJson(board.Save()));
}
BENCHMARK(SavedBoard)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace game
