#pragma once

#include "game/rules/Piece.h"

// The link group of a piece: pieces of the same group move together. Piece::param contains the current and
// the earlier groups, 5 bits each, from the highest bits down. Piece::eParam is the bit offset of the
// current one. In level files, param is just the group number, and eParam is 0.
namespace game::LinkGroup
{

constexpr int Highest = 31, BitCount = 5, MaxBitCount = 64;

constexpr bool IsPacked(const Piece& piece)
{
    return piece.eParam > 0 && piece.eParam <= MaxBitCount - BitCount;
}

constexpr int Of(const Piece& piece)
{
    auto groups = static_cast<unsigned long long>(piece.param);
    return int((IsPacked(piece) ? groups >> piece.eParam : groups) & Highest);
}

void Join(Piece& piece, int group); // drops the earlier groups when param is full

} // namespace game::LinkGroup
