/*
 * Deals the faces of the remaining tiles anew while the tiles stay in their cells. Shuffle first
 * picks disjoint pairs of cells in direct sight and gives both cells of each the same face, so
 * that matches exist afterwards, then spreads the other faces at random. Every check comes before
 * the first write, so a failed shuffle leaves the board as it was.
 */
#include "game/rules/Board.h"

#include "engine/values/Format.h"
#include "engine/values/Random.h"
#include <algorithm>
#include <map>

namespace game
{

using engine::Format;
namespace Random = engine::Random;

namespace
{

using Pair = std::pair<Cell, Cell>;

template <class Item> void ShuffleInPlace(std::vector<Item>& items)
{
    // Random::Int has to exclude its upper bound here, or items[i + 1] could be out of range.
    for (int i = int(items.size()) - 1; i > 0; --i)
        std::swap(items[i], items[Random::Int(0, i + 1)]);
}

// Selects `wanted` pairs that share no cell, by backtracking; false if there aren't enough.
bool SelectDisjointPairs(const std::vector<Pair>& candidates, size_t from, size_t wanted,
                         std::vector<Pair>& selected)
{
    if (selected.size() == wanted)
        return true;
    auto shares = [](const Pair& a, const Pair& b) {
        return a.first == b.first || a.first == b.second || a.second == b.first || a.second == b.second;
    };
    // Stops when too few candidates are left. With 5 candidates, 3 wanted and 1 selected, i = 3 is
    // the last start, since two more are needed.
    for (size_t i = from; i + wanted <= candidates.size() + selected.size(); ++i)
    {
        if (std::ranges::any_of(selected, [&](const Pair& pair) { return shares(pair, candidates[i]); }))
            continue;
        selected.push_back(candidates[i]);
        if (SelectDisjointPairs(candidates, i + 1, wanted, selected))
            return true;
        selected.pop_back();
    }
    return false;
}

} // namespace

Board::ShuffleResult Board::Shuffle()
{
    std::vector<const Piece*> pieces = Pieces();
    std::map<int, int> faces; // number of tiles by face
    for (const Piece* piece : pieces)
    {
        if (piece->type != TileType::Normal)
            return {0, Format("[Shuffle] Unsupported tile at ({0},{1}).", piece->cell.x, piece->cell.y)};
        ++faces[piece->face];
    }
    if (pieces.empty() || pieces.size() % 2)
        return {0, Format("[Shuffle] Remaining tile count must be positive and even: {0}.", pieces.size())};
    // Faces are dealt in twos below, so an odd count would never reach zero.
    if (std::ranges::any_of(faces, [](const auto& face) { return face.second % 2; }))
        return {0, "[Shuffle] Every tile pattern count must be even."};

    std::vector<Pair> inSight;
    // Looking only right and down lists each pair once, from its left or upper piece.
    for (const Piece* piece : pieces)
        for (TileDirection towards : {TileDirection::Right, TileDirection::Down})
            for (Cell cell = piece->cell + OffsetOf(towards); Contains(cell); cell += OffsetOf(towards))
                if (At(cell))
                {
                    inSight.emplace_back(piece->cell, cell);
                    break;
                }
    ShuffleInPlace(inSight);

    // One pair per ten tiles: 8 tiles give 1, 40 give 4, and 84 are capped at 6.
    size_t wanted = std::clamp<size_t>(pieces.size() / 10, 1, 6);
    std::vector<Pair> pairs;
    if (!SelectDisjointPairs(inSight, 0, wanted, pairs))
        return {0, Format("[Shuffle] Need {0} direct pairs, selected {1}.", wanted, pairs.size())};

    std::vector<Cell> rest;
    for (const Piece* piece : pieces)
        if (std::ranges::none_of(pairs, [&](const Pair& pair) {
                return pair.first == piece->cell || pair.second == piece->cell;
            }))
            rest.push_back(piece->cell);

    for (const Pair& pair : pairs)
    {
        auto face = std::next(faces.begin(), Random::Int(0, int(faces.size())));
        PieceAt(pair.first).face = PieceAt(pair.second).face = face->first;
        // Erasing used-up faces keeps at least two tiles of each face in the map, so the next pick
        // can fill a pair.
        if ((face->second -= 2) == 0)
            faces.erase(face);
    }
    std::vector<int> pool;
    for (auto [face, count] : faces)
        pool.insert(pool.end(), count, face);
    ShuffleInPlace(pool);
    // `pool` and `rest` have the same size, as each pair took two from both: 40 tiles with 4 pairs
    // leave 32.
    for (size_t i = 0; i < rest.size(); ++i)
        PieceAt(rest[i]).face = pool[i];
    return {int(wanted), {}};
}

} // namespace game
