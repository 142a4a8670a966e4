/*
 * Switches the node between two placements, once at creation and again whenever the device reports
 * a new size.
 */
#include "framework/adaptation/LandscapePlace.h"

#include "engine/host/Device.h"
#include "framework/adaptation/AdaptUtil.h"

namespace game
{

LandscapePlace::LandscapePlace()
{
    // The member initializers have already saved the template's placement, so Fit can overwrite it
    // and still go back.
    Fit();
    ThisDevice().resized.Connect(this, &LandscapePlace::Fit);
}

void LandscapePlace::Fit()
{
    const bool isLandscape = AdaptUtil::IsTablet() && !AdaptUtil::IsPortrait();
    node.position = isLandscape ? _landscapePosition : _portraitPosition;
    node.layout.kind = isLandscape ? _landscapeLayout : _portraitLayout;
}

} // namespace game
