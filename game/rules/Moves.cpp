#include "game/rules/Board.h"

#include "game/rules/LinkGroup.h"
#include <algorithm>
#include <cstdlib>
#include <random>

namespace game
{

namespace
{

TileDirection MagicDirectionOf(const Piece& piece)
{
    return FuncOf(piece.type).canMagicMove ? TileDirection(piece.param) : TileDirection::None;
}

// An unused link group number; 0 if all are taken.
int FreeLinkGroup(const std::vector<const Piece*>& pieces)
{
    std::vector<bool> isUsed(LinkGroup::Highest + 1);
    int highest = 0;
    for (const Piece* piece : pieces)
        if (piece->type == TileType::Link)
        {
            isUsed[LinkGroup::Of(*piece)] = true;
            highest = std::max(highest, LinkGroup::Of(*piece));
        }
    if (highest < LinkGroup::Highest)
        return highest + 1;
    auto free = std::find(isUsed.begin() + 1, isUsed.end(), false);
    return free == isUsed.end() ? 0 : int(free - isUsed.begin());
}

// Splits the pieces into connected components. Neighbors share an edge, not only a corner.
std::vector<std::vector<const Piece*>> ConnectedComponents(std::vector<const Piece*> pieces)
{
    std::vector<std::vector<const Piece*>> parts;
    while (!pieces.empty())
    {
        std::vector<const Piece*> part{pieces.front()};
        pieces.erase(pieces.begin());
        for (size_t i = 0; i < part.size(); ++i)
            std::erase_if(pieces, [&](const Piece* other) {
                Cell offset = other->cell - part[i]->cell;
                bool isNeighbor = std::abs(offset.x) + std::abs(offset.y) == 1;
                if (isNeighbor)
                    part.push_back(other);
                return isNeighbor;
            });
        parts.push_back(std::move(part));
    }
    return parts;
}

} // namespace

std::optional<MoveResult> Board::Play(const Move& move)
{
    const Piece* tile = Find(move.tile);
    if (!tile || move.direction > TileDirection::Right)
        return {};
    Slide slide = FindSlide(*tile, move.direction);
    if (move.distance < 0 || move.distance > slide.maxDistance)
        return {};
    auto partners = move.distance ? FindMatchesAfter(slide, move.distance) : FindMatches(*tile);
    auto partner = std::ranges::find(partners, move.partner, &Piece::id);
    if (partner == partners.end())
        return {};

    _undo = {.normalTileId = _nextNormalId, .specialTileId = _nextSpecialId, .layeredDeck = _deck};
    MoveResult result;
    result.partner = **partner;
    Cell offset = tile->cell - result.partner.cell;
    result.length = std::abs(offset.x) + std::abs(offset.y);

    if (move.distance)
        Relocate(slide.pieces, OffsetOf(move.direction) * move.distance);
    result.tile = *Find(move.tile);
    for (const Piece& piece : {result.tile, result.partner})
        Remove(piece.cell);
    for (const Piece& piece : {result.tile, result.partner})
    {
        if (piece.type == TileType::Link)
            SplitLinkGroup(LinkGroup::Of(piece));
        Uncover(piece, result.uncovered);
    }
    result.magicSteps = SlideAll(MagicDirectionOf(result.tile));
    result.undo = std::move(_undo);
    return result;
}

// Records a piece before its first change in this move, for undo. Skips pieces that the move has created.
void Board::RecordForUndo(const Piece& piece)
{
    bool isNew = piece.id >= (piece.type == TileType::Normal ? _undo.normalTileId : _undo.specialTileId);
    if (!isNew && std::ranges::find(_undo.tilesToRestore, piece.id, &Piece::id) == _undo.tilesToRestore.end())
        _undo.tilesToRestore.push_back(piece);
}

void Board::Relocate(const std::vector<const Piece*>& pieces, Cell by)
{
    std::vector<Piece> moved;
    for (const Piece* piece : pieces)
        moved.push_back(*piece);
    for (const Piece& piece : moved)
        Remove(piece.cell);
    for (Piece& piece : moved)
    {
        piece.cell += by;
        PieceAt(piece.cell) = piece;
    }
}

void Board::Remove(Cell cell)
{
    RecordForUndo(PieceAt(cell));
    PieceAt(cell) = {};
}

// Replaces a removed Layered piece by the next tile hidden below it.
void Board::Uncover(const Piece& removed, std::vector<Piece>& uncovered)
{
    if (removed.type != TileType::Layered || removed.param <= 0 || _deck.empty())
        return;
    Add({.cell = removed.cell,
         .face = _deck.front(),
         .type = removed.param > 1 ? TileType::Layered : TileType::Normal,
         .param = removed.param - 1});
    _deck.erase(_deck.begin());
    uncovered.push_back(PieceAt(removed.cell));
}

// The connected components of a link group.
std::vector<std::vector<const Piece*>> Board::PartsOf(int linkGroup) const
{
    std::vector<const Piece*> members = Pieces();
    std::erase_if(members, [&](const Piece* piece) {
        return piece->type != TileType::Link || LinkGroup::Of(*piece) != linkGroup;
    });
    return ConnectedComponents(members);
}

// Splits a link group whose pieces are no longer connected. One part keeps the group number, the others get
// unused numbers. If none is left, they stay in the group.
void Board::SplitLinkGroup(int group)
{
    auto parts = PartsOf(group);
    for (size_t i = 1; i < parts.size(); ++i)
    {
        int newGroup = FreeLinkGroup(Pieces());
        if (!newGroup)
            return;
        for (const Piece* piece : parts[i])
        {
            RecordForUndo(*piece);
            LinkGroup::Join(PieceAt(piece->cell), newGroup);
        }
        _undo.linkGroups.push_back(newGroup);
    }
}

// Slides every movable piece in that direction until it is blocked, the frontmost pieces first.
std::vector<MoveResult::Step> Board::SlideAll(TileDirection towards)
{
    Cell step = OffsetOf(towards);
    if (step == Cell{})
        return {};
    std::vector<const Piece*> pieces = Pieces();
    std::ranges::sort(pieces, std::greater{},
                      [step](const Piece* piece) { return piece->cell.x * step.x + piece->cell.y * step.y; });

    std::vector<int> connectedGroups;
    for (int group = 0; group <= LinkGroup::Highest; ++group)
        if (PartsOf(group).size() == 1)
            connectedGroups.push_back(group);

    std::vector<MoveResult::Step> steps;
    for (const Piece* piece : pieces)
    {
        Cell from = piece->cell, to = from;
        while (FuncOf(piece->type).canMove && Contains(to + step) && !At(to + step))
            to += step;
        if (to == from)
            continue;
        steps.push_back({piece->id, from, to});
        Relocate({piece}, to - from);
    }
    for (int group : connectedGroups) // pieces slide one by one, which may disconnect them
        SplitLinkGroup(group);
    return steps;
}

void Board::Undo(const UndoRecord& record)
{
    Board before(_width, _height);
    auto isRestored = [&](int id) {
        return std::ranges::find(record.tilesToRestore, id, &Piece::id) != record.tilesToRestore.end();
    };
    for (const Piece* piece : Pieces())
    {
        int firstNew = piece->type == TileType::Normal ? record.normalTileId : record.specialTileId;
        if ((firstNew <= 0 || piece->id < firstNew) && !isRestored(piece->id))
            before.Add(*piece);
    }
    for (Piece piece : record.tilesToRestore)
    {
        if (const Piece* present = Find(piece.id))
            piece.face = present->face; // keep the current face: the board may have been shuffled since
        before.Add(piece);
    }
    before._deck = record.layeredDeck.value_or(_deck);
    before._nextNormalId = record.normalTileId > 0 ? record.normalTileId : _nextNormalId;
    before._nextSpecialId = record.specialTileId > 0 ? record.specialTileId : _nextSpecialId;
    *this = std::move(before);
}

HammerResult Board::Hammer(int id)
{
    HammerResult result;
    const Piece* hit = Find(id);
    if (!hit || !FuncOf(hit->type).canEliminate)
        return result;

    Piece first = *hit;
    std::vector<const Piece*> hammered = HammerTargets(first);
    result.reduced = ReduceStacks(hammered, first.face);
    std::erase(_deck, first.face);
    for (const Piece& stack : result.reduced)
        result.lowered.push_back(PieceAt(stack.cell));

    for (const Piece* piece : hammered)
        result.removed.push_back(*piece);
    std::swap(result.removed.front(), *std::ranges::find(result.removed, id, &Piece::id));
    for (const Piece& piece : result.removed)
        Remove(piece.cell);
    for (const Piece& piece : result.removed)
    {
        if (piece.type == TileType::Link)
            SplitLinkGroup(LinkGroup::Of(piece));
        Uncover(piece, result.uncovered);
    }
    result.magicSteps = SlideAll(MagicDirectionOf(first));
    _undo = {};
    return result;
}

std::vector<int> Board::FindRescues() const
{
    std::vector<int> rescues;
    for (const Piece* piece : Pieces())
    {
        Board after = *this;
        const bool isBroken = !after.Hammer(piece->id).removed.empty();
        if (isBroken && (after.GetTileCount() == 0 || !after.FindMoves(1).empty()))
            rescues.push_back(piece->id);
    }
    return rescues;
}

// The hammer also removes hidden tiles of that face: for each one, a random Layered piece loses a hidden
// tile. Returns these pieces in their old state, except hammered ones. On the board they get new ids.
// The same strike on a copy of the board chooses the same pieces, so that FindRescues can foretell the result.
std::vector<Piece> Board::ReduceStacks(const std::vector<const Piece*>& hammered, int face)
{
    std::mt19937 chance(unsigned(_nextSpecialId + face));
    std::vector<Cell> lowered;
    for (auto hidden = std::ranges::count(_deck, face); hidden > 0; --hidden)
    {
        std::vector<const Piece*> stacks = Pieces();
        std::erase_if(
            stacks, [](const Piece* piece) { return piece->type != TileType::Layered || piece->param <= 0; });
        if (stacks.empty())
            break;
        Cell cell = stacks[chance() % stacks.size()]->cell;
        lowered.push_back(cell);
        --PieceAt(cell).param;
    }

    std::vector<Piece> reduced;
    for (const Piece* piece : Pieces())
    {
        auto by = std::ranges::count(lowered, piece->cell);
        if (!by || std::ranges::find(hammered, piece) != hammered.end())
            continue;
        Piece& stack = PieceAt(piece->cell);
        reduced.push_back(stack);
        reduced.back().param += by;
        stack.type = stack.param > 0 ? TileType::Layered : TileType::Normal;
        stack.id = NextId(stack.type);
    }
    return reduced;
}

} // namespace game
