/*
 * Searches a Board for moves without changing it. FindSlide works out which pieces a push carries
 * along and how far, and FindMatchesAfter looks for partners as if that slide had been made, so
 * distances are tried without copying the board. FindMove combines both for one piece, and
 * FindMoves and CheckLeftCount repeat it for the whole board. A Slide points into _cells, so use
 * it before the board changes.
 */
#include "game/rules/Board.h"

#include "game/rules/LinkGroup.h"
#include <algorithm>

namespace game
{

using enum TileDirection;

// Whether the row of pieces that starts at `cell` can move by one step: it ends at an empty cell, not at the
// edge of the board or at an immovable piece.
bool Board::CanShift(Cell cell, Cell step) const
{
    const Piece* piece = At(cell);
    while (piece && FuncOf(piece->type).canMove)
        piece = At(cell += step);
    // The loop also ends when `cell` leaves the board, so a null piece alone doesn't prove that
    // there is an empty cell.
    return !piece && Contains(cell);
}

Slide Board::FindSlide(const Piece& pushed, TileDirection towards) const
{
    Cell step = OffsetOf(towards);
    if (step == Cell{} || !CanShift(pushed.cell, step))
        return {};

    Slide slide{.direction = towards, .maxDistance = std::max(_width, _height)};
    slide.pieces.reserve(size_t(slide.maxDistance));
    slide.isMoved.resize(_cells.size());
    auto add = [&](const Piece& piece) {
        slide.pieces.push_back(&piece);
        slide.isMoved[IndexOf(piece.cell)] = true;
    };
    auto addWithLinked = [&](const Piece& piece) {
        add(piece);
        if (piece.type != TileType::Link)
            return;
        for (int group = LinkGroup::Of(piece); const Piece& other : _cells)
            if (other.type == TileType::Link && other.id != piece.id && LinkGroup::Of(other) == group)
                add(other);
    };
    addWithLinked(pushed);
    // The list grows while it is walked, hence the index: push_back may reallocate and invalidate
    // iterators.
    for (size_t i = 0; i < slide.pieces.size(); ++i)
    {
        if (!CanShift(slide.pieces[i]->cell, step))
            return {};
        const Piece* next = At(slide.pieces[i]->cell + step);
        // A Link piece is added together with its whole group, so this test is enough to keep
        // pieces from being listed twice.
        if (next && !slide.isMoved[IndexOf(next->cell)])
            addWithLinked(*next);
    }

    for (const Piece* piece : slide.pieces)
    {
        int room = 0;
        // Cells that the slide itself vacates count as free. Pushing x = 2 to the right with a
        // piece at 3 and an obstacle at 6 gives room 3 for the first and 2 for the second, so the
        // slide can go 2 cells.
        for (Cell cell = piece->cell + step; Contains(cell) && room < slide.maxDistance; cell += step, ++room)
            if (At(cell) && !slide.isMoved[IndexOf(cell)])
                break;
        slide.maxDistance = std::min(slide.maxDistance, room);
    }
    return slide;
}

// Returns the matching pieces in line of sight of `from`. Only the first piece in each direction counts: it
// matches, or it blocks the view. `getPiece` returns the piece in a cell, or nullptr.
template <class GetPiece>
std::vector<const Piece*> Board::MatchesInSight(const Piece& piece, Cell from, GetPiece getPiece) const
{
    std::vector<const Piece*> matches;
    for (TileDirection towards : {Left, Right, Down, Up})
        for (Cell cell = from + OffsetOf(towards); Contains(cell); cell += OffsetOf(towards))
            if (const Piece* other = getPiece(cell))
            {
                if (other->face == piece.face && !FuncOf(other->type).blocksMatching)
                    matches.push_back(other);
                break;
            }
    return matches;
}

std::vector<const Piece*> Board::FindMatches(const Piece& piece) const
{
    // A Lock can't start a match, but it can still be the partner of a piece that moves.
    if (!FuncOf(piece.type).canMove)
        return {};
    return MatchesInSight(piece, piece.cell, [this](Cell cell) { return At(cell); });
}

std::vector<const Piece*> Board::FindMatchesAfter(const Slide& slide, int distance) const
{
    if (slide.pieces.empty())
        return {};
    // Pieces that slide along block the line of sight, but never match. This obstacle stands in for them.
    static constexpr Piece companion{.type = TileType::Obstacle};
    Cell by = OffsetOf(slide.direction) * distance;
    return MatchesInSight(*slide.pieces[0], slide.pieces[0]->cell + by, [&](Cell cell) -> const Piece* {
        // What stood at `before` is now in `cell`. This test comes first because a cell that one
        // piece leaves may be taken by the next: in a row at x = 1, 2, 3 moved right by 1, cell 3
        // is still occupied.
        if (Cell before = cell - by; Contains(before) && slide.isMoved[IndexOf(before)])
            return &companion;
        return slide.isMoved[IndexOf(cell)] ? nullptr : At(cell);
    });
}

std::optional<Move> Board::FindMove(const Piece& piece) const
{
    if (auto partners = FindMatches(piece); !partners.empty())
        return Move{.tile = piece.id, .partner = partners[0]->id};
    for (TileDirection towards : {Down, Up, Left, Right})
    {
        Slide slide = FindSlide(piece, towards);
        for (int distance = 1; distance <= slide.maxDistance; ++distance)
            if (auto partners = FindMatchesAfter(slide, distance); !partners.empty())
                return Move{piece.id, partners[0]->id, towards, distance};
    }
    return {};
}

std::vector<Move> Board::FindMoves(int atMost) const
{
    std::vector<Move> moves;
    for (const Piece* piece : Pieces())
    {
        // Tested before the search, so atMost = 1 stops at the first move found. A negative value
        // sets no limit.
        if (int(moves.size()) == atMost)
            break;
        auto move = FindMove(*piece);
        // Two pieces that find each other would otherwise be listed as two moves.
        auto isReverse = [&](const Move& other) {
            return other.tile == move->partner && other.partner == move->tile;
        };
        if (move && std::ranges::none_of(moves, isReverse))
            moves.push_back(*move);
    }
    return moves;
}

int Board::CheckLeftCount() const
{
    // Counts pieces, not pairs: two movable pieces that match each other add 2 here, but one move
    // in FindMoves.
    int count = 0;
    for (const Piece* piece : Pieces())
        count += FindMove(*piece).has_value();
    return count;
}

std::vector<const Piece*> Board::HammerTargets(const Piece& piece) const
{
    std::vector<const Piece*> all;
    for (const Piece* other : Pieces())
    {
        // A MagicMove piece takes along only those with the same direction; other types take every
        // removable piece of their face. The result includes `piece` itself if it is on the board
        // and removable, which Hammer relies on.
        bool isAlike = piece.type != TileType::MagicMove ||
                       (other->type == TileType::MagicMove && other->param == piece.param);
        if (other->face == piece.face && FuncOf(other->type).canEliminate && isAlike)
            all.push_back(other);
    }
    return all;
}

} // namespace game
