/*
 * Keeps the state of a board: cells stored column by column, where a piece with id 0 is an empty
 * cell, the deck of faces for hidden tiles, and the next free ids. Add checks and normalizes a
 * piece before it takes a cell. Restore fills a second board through Add and replaces this one
 * only after all checks, so an error leaves the current state alone.
 */
#include "game/rules/Board.h"

#include "engine/values/Format.h"
#include <algorithm>
#include <map>
#include <ranges>

namespace game
{

using engine::Format;

namespace
{

// Replaces a `param` that is invalid for the piece's type.
void NormalizeParam(Piece& piece)
{
    // For Layered, `param` is the number of hidden tiles. The upper limit also keeps the sums over
    // all pieces small.
    if (piece.type == TileType::Layered)
        piece.param = std::clamp(piece.param, 0LL, 1000LL);
    if (piece.type == TileType::MagicMove && (piece.param < 1 || piece.param > 4))
        piece.param = 0;
}

} // namespace

Board::Board(int width, int height) : _width(width), _height(height), _cells(size_t(width) * size_t(height))
{
}

bool Board::Contains(Cell cell) const
{
    return cell.x >= 0 && cell.x < _width && cell.y >= 0 && cell.y < _height;
}

const Piece* Board::At(Cell cell) const
{
    // Without this check, a cell below one column would be read as the top of the next: with
    // height 5, (0, 5) has the same index as (1, 0).
    if (!Contains(cell))
        return nullptr;
    const Piece& piece = _cells[IndexOf(cell)];
    return piece.id ? &piece : nullptr;
}

const Piece* Board::Find(int id) const
{
    // Empty cells have id 0, so a search for 0 finds one of them; the test of `id` below turns
    // that into nullptr.
    auto found = std::ranges::find(_cells, id, &Piece::id);
    return id && found != _cells.end() ? &*found : nullptr;
}

std::vector<const Piece*> Board::Pieces() const
{
    std::vector<const Piece*> pieces;
    for (const Piece& piece : _cells)
        if (piece.id)
            pieces.push_back(&piece);
    return pieces;
}

int Board::GetTileCount() const
{
    return int(std::ranges::count_if(
        _cells, [](const Piece& piece) { return piece.id && FuncOf(piece.type).canEliminate; }));
}

bool Board::HasUnpairedTile() const
{
    std::map<int, int> counts; // by face
    long long hidden = 0;
    for (const Piece* piece : Pieces())
    {
        counts[piece->face] += FuncOf(piece->type).canEliminate;
        hidden += piece->type == TileType::Layered ? piece->param : 0;
    }
    // Only the first `hidden` faces count. If the removable tiles show 3, 3 and 5, one tile is
    // hidden and the deck is 5, 7, then all faces are paired and the 7 is ignored.
    for (int face : _deck | std::views::take(hidden)) // a level may have more than it needs
        ++counts[face];
    return std::ranges::any_of(counts, [](const auto& face) { return face.second % 2 != 0; });
}

int Board::NextId(TileType type)
{
    int& next = type == TileType::Normal ? _nextNormalId : _nextSpecialId;
    while (Find(next)) // a piece that was added with this id
        ++next;
    return next++;
}

bool Board::Add(Piece piece)
{
    if (piece.type == TileType::Obstacle)
        piece.face = std::max(piece.face, 0); // an obstacle shows no face, so levels may omit it
    if (!IsKnown(piece.type) || piece.face < 0 || !Contains(piece.cell) || At(piece.cell) || Find(piece.id))
        return false;
    // Comes after the checks, so a rejected piece uses up no id.
    if (piece.id <= 0)
        piece.id = NextId(piece.type);
    NormalizeParam(piece);
    PieceAt(piece.cell) = piece;
    return true;
}

GridSaveData Board::Save() const
{
    GridSaveData data{.gridWidth = _width,
                      .gridHeight = _height,
                      .layeredDeck = _deck,
                      .currentNormalTileId = _nextNormalId,
                      .currentSpecialTileId = _nextSpecialId};
    for (const Piece* piece : Pieces())
        data.tiles.push_back(*piece);
    return data;
}

std::string Board::Restore(const GridSaveData& data)
{
    constexpr int HighestId = 1'000'000'000; // leaves room for new ids
    if (std::max(data.currentNormalTileId, data.currentSpecialTileId) > HighestId)
        return "the next tile id is too high";
    // The size is that of this board, not the one in the data; tiles outside it fail in Add.
    Board board(_width, _height);
    board._deck = data.layeredDeck;
    board._nextNormalId = std::max(data.currentNormalTileId, InitialNormalTileId);
    board._nextSpecialId = std::max(data.currentSpecialTileId, InitialSpecialTileId);

    long long hidden = 0;
    for (const Piece& piece : data.tiles)
    {
        int& next = piece.type == TileType::Normal ? board._nextNormalId : board._nextSpecialId;
        // Add would give a piece with id 0 a new id, but saved pieces must bring their own.
        if (piece.id <= 0 || piece.id > HighestId || !board.Add(piece))
            return Format("tile {0} at ({1}, {2}) is invalid", piece.id, piece.cell.x, piece.cell.y);
        // A saved counter may be too low: after a tile with id 205, the next id is at least 206.
        next = std::max(next, piece.id + 1);
        // Reads the piece back from the board because Add may have limited its `param`.
        hidden += piece.type == TileType::Layered ? board.At(piece.cell)->param : 0;
    }
    if (hidden > int(data.layeredDeck.size()))
        return Format("{0} hidden tiles, but only {1} faces for them", hidden, data.layeredDeck.size());
    if (std::ranges::any_of(data.layeredDeck, [](int face) { return face < 0; }))
        return "a hidden tile has an invalid face";
    *this = std::move(board);
    return {};
}

} // namespace game
