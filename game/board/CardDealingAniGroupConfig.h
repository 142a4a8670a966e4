#pragma once

#include "game/board/Tile.h"
#include "game/flow/GameTypes.h"
#include <string>
#include <vector>

namespace game
{

// One way of dealing: how each tile comes in, and how that walks over the board.
struct AnimationGroup
{
    std::string groupName;
    DealInEffectType dealInEffectType = DealInEffectType::FromTopDrop;
    float baseDuration = 0.8f; // of one tile
    std::string dealingSoundName;

    // Seconds from column to column and from row to row. Below 0 it begins on the right, at the bottom.
    float columnDelay = 0, rowDelay = 0;

    float DelayOf(Cell cell, int width, int height) const;

    void Fields(auto& field)
    {
        field("groupName", groupName), field("dealInEffectType", dealInEffectType);
        field("baseDuration", baseDuration), field("dealingSoundName", dealingSoundName);
        field("columnDelay", columnDelay), field("rowDelay", rowDelay);
    }
};

struct CardDealingAniGroupConfig
{
    std::vector<AnimationGroup> animationGroups;

    // Journey has its own way, and so has a game that goes on; other boards come in one of three, by chance.
    // Where there are fewer, the last one serves.
    const AnimationGroup* ChooseRandomGroup(ENumGameStyle style,
                                            EStartPath path) const; // none: there is none

    void Fields(auto& field) { field("animationGroups", animationGroups); }
};

} // namespace game
