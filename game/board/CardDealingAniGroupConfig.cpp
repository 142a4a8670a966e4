#include "game/board/CardDealingAniGroupConfig.h"

#include "engine/values/Random.h"

namespace game
{

float AnimationGroup::DelayOf(Cell cell, int width, int height) const
{
    int columns = columnDelay < 0 ? cell.x - (width - 1) : cell.x;
    int rows = rowDelay < 0 ? cell.y - (height - 1) : cell.y;
    return float(columns) * columnDelay + float(rows) * rowDelay;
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
    return &animationGroups[std::min(ChooseGroup(style, path), animationGroups.size() - 1)];
}

} // namespace game
