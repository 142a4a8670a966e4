/*
 * Centres a column in its parent by turning a width, chosen by device and orientation, into a
 * fraction of the parent's width.
 */
#include "game/screens/common/ContentColumn.h"

#include "engine/host/Device.h"
#include "framework/adaptation/AdaptUtil.h"

namespace game
{

ContentColumn::ContentColumn()
{
    ThisDevice().resized.Connect(this, &ContentColumn::Fit);
}

static float ColumnWidth(float screen)
{
    if (!AdaptUtil::IsTablet())
        return 1080;
    return AdaptUtil::IsPortrait() ? 1200 : screen * 0.75f;
}

// Changes only the anchor, as AdaptComp sets the margins.
void ContentColumn::Fit()
{
    // On a tablet in landscape with a parent 2000 wide, the column is 1500, `part` is 0.75 and the
    // anchors are 0.125 and 0.875.
    const float screen = node.Parent()->Area().Size().x, part = ColumnWidth(screen) / screen;
    node.anchor.min.x = 0.5f - part / 2;
    node.anchor.max.x = 0.5f + part / 2;
}

} // namespace game
