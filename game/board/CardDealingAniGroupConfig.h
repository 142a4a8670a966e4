#pragma once

#include "game/board/Tile.h"
#include "game/player/GameTypes.h"
#include <string>
#include <vector>

namespace game
{

// The delay of each tile in seconds, for boards of one size.
struct DifficultyGrid
{
    std::vector<std::vector<float>> rowsData; // [x][y]: one list for each column of the board

    int Width() const { return int(rowsData.size()); }
    int Height() const { return rowsData.empty() ? 0 : int(rowsData[0].size()); }
    bool Contains(Cell cell) const;

    void Fields(auto& field) { field("rowsData", rowsData); }
};

// How a single tile is dealt in.
struct TileDealIn
{
    float delay = 0; // in seconds
    DealInEffectType effect = DealInEffectType::FromTopDrop;
};

// A deal-in animation for a board: the effect for all tiles, and the delay of each.
struct AnimationGroup
{
    std::string groupName;
    DealInEffectType dealInEffectType = DealInEffectType::FromTopDrop;
    float baseDuration = 0.8f; // seconds per tile
    std::string dealingSoundName;

    std::vector<DifficultyGrid> difficultyConfigs; // for boards of any other size, the third is used

    // Tiles in cells that the table doesn't have drop without a delay.
    TileDealIn GetTileDelay(int width, int height, Cell cell) const;

    void Fields(auto& field)
    {
        field("groupName", groupName), field("dealInEffectType", dealInEffectType);
        field("baseDuration", baseDuration), field("dealingSoundName", dealingSoundName);
        field("difficultyConfigs", difficultyConfigs);
    }

private:
    const DifficultyGrid* GridFor(int width, int height) const;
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
