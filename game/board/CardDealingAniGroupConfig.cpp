/*
 * Finds out when and how each tile appears in a deal-in animation. ChooseRandomGroup picks the
 * group for a game; its GetTileDelay then finds the table for the board size and reads the delay
 * of the cell. Gaps in the config lead to defaults.
 */
#include "game/board/CardDealingAniGroupConfig.h"

#include "engine/values/Random.h"
#include "framework/core/LogKit.h"

namespace game
{

bool DifficultyGrid::Contains(Cell cell) const
{
    // A negative coordinate becomes a huge size_t, so it fails the comparison too.
    return size_t(cell.x) < rowsData.size() && size_t(cell.y) < rowsData[size_t(cell.x)].size();
}

const DifficultyGrid* AnimationGroup::GridFor(int width, int height) const
{
    for (const DifficultyGrid& grid : difficultyConfigs)
        if (grid.Width() == width && grid.Height() == height)
            return &grid;
    return difficultyConfigs.size() > 2 ? &difficultyConfigs[2] : nullptr;
}

TileDealIn AnimationGroup::GetTileDelay(int width, int height, Cell cell) const
{
    const DifficultyGrid* grid = GridFor(width, height);
    if (!grid)
        return {};
    // The fallback table can be smaller than the board, so having a table doesn't mean that it has
    // the cell.
    if (grid->Contains(cell))
        return {grid->rowsData[size_t(cell.x)][size_t(cell.y)], dealInEffectType};
    LogKit::E(Format("[{0},{1}] 索引越界 row={2}, col={3}, 当前尺寸={4}×{5}", width, height, cell.x, cell.y,
                     grid->Width(), grid->Height()));
    return {};
}

static size_t ChooseGroup(ENumGameStyle style, EStartPath path)
{
    if (style == ENumGameStyle::Journey || style == ENumGameStyle::Guide)
        return 2;
    if (path == EStartPath::Continue)
        return 4;
    return std::array{0, 1, 3}[size_t(Random::Int(0, 3))];
}

const AnimationGroup* CardDealingAniGroupConfig::ChooseRandomGroup(ENumGameStyle style, EStartPath path) const
{
    if (animationGroups.empty())
        return nullptr;
    // With 3 groups, a continued game asks for index 4 and gets 2.
    return &animationGroups[std::min(ChooseGroup(style, path), animationGroups.size() - 1)];
}

} // namespace game
