/*
 * Makes a group the current one of a piece, below its earlier groups in `param`.
 */
#include "game/rules/LinkGroup.h"

namespace game::LinkGroup
{

void Join(Piece& piece, int group)
{
    bool hasRoom = IsPacked(piece) && piece.eParam > BitCount;
    auto groups = hasRoom ? static_cast<unsigned long long>(piece.param) : 0;
    // An unpacked piece starts at 64 - 5 = 59, so its plain group number from the level file is
    // dropped.
    piece.eParam = (hasRoom ? piece.eParam : MaxBitCount) - BitCount;
    piece.param =
        static_cast<long long>(groups | static_cast<unsigned long long>(group & Highest) << piece.eParam);
}

} // namespace game::LinkGroup
