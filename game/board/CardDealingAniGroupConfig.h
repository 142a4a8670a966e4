#pragma once

#include "game/board/Tile.h"
#include "game/player/GameTypes.h"
#include <string>
#include <vector>

namespace game
{

// A deal-in animation for a board: the effect for each tile, and the delays between columns and rows.
struct AnimationGroup
{
    std::string groupName;
    DealInEffectType dealInEffectType = DealInEffectType::FromTopDrop;
    float baseDuration = 0.8f; // seconds per tile
    std::string dealingSoundName;

    // Delay per column and per row, in seconds. Negative values start at the right column or the bottom row.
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

    // Journey, the tutorial and continued games have fixed groups, other boards get one of three at random.
    // If the list is too short, the last group is used; nullptr if it is empty.
    const AnimationGroup* ChooseRandomGroup(ENumGameStyle style, EStartPath path) const;

    void Fields(auto& field) { field("animationGroups", animationGroups); }
};

} // namespace game
