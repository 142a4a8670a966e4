#pragma once

#include "game/board/Tile.h"
#include "game/flow/GameTypes.h"
#include <string>
#include <vector>

namespace game
{

// When each tile of a board comes in: a delay in seconds for each column and row.
struct DifficultyGrid
{
    ENumGameMode mode = ENumGameMode::Easy;
    int rows = 1, cols = 1; // columns and rows of the board
    std::vector<std::vector<float>> rowsData;

    void Fields(auto& field)
    {
        field("mode", mode), field("rows", rows), field("cols", cols), field("rowsData", rowsData);
    }
};

// One way of dealing.
struct AnimationGroup
{
    std::string groupName;
    DealInEffectType dealInEffectType = DealInEffectType::FromTopDrop;
    float baseDuration = 0.8f; // of one tile
    std::string dealingSoundName;
    std::vector<DifficultyGrid> difficultyConfigs;

    float DelayOf(Cell cell, int width, int height) const; // 0 where no table fits, which is logged

    void Fields(auto& field)
    {
        field("groupName", groupName), field("dealInEffectType", dealInEffectType);
        field("baseDuration", baseDuration), field("dealingSoundName", dealingSoundName);
        field("difficultyConfigs", difficultyConfigs);
    }
};

struct CardDealingAniGroupConfig
{
    std::vector<AnimationGroup> animationGroups;

    // Journey has its own way, and so has a game that goes on; other boards come in one of three, by chance.
    const AnimationGroup* ChooseRandomGroup(ENumGameStyle style,
                                            EStartPath path) const; // none: there is none

    void Fields(auto& field) { field("animationGroups", animationGroups); }
};

} // namespace game
