#pragma once

#include "game/board/rules/Piece.h"

// Linked pieces remember which groups they have belonged to. Each number takes 5 bits of `param`, from the top
// down, and `eParam` is the place of the latest one. Levels give the first group as a plain number, with eParam 0.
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

void Join(Piece& piece, int group); // forgets the older ones when there is no room for another

} // namespace game::LinkGroup
