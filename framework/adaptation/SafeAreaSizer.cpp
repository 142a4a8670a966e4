/*
 * Feeds the device's safe area and a tablet padding to the AdaptComps below its node. Fit does the
 * whole job at creation and when the device is resized, while OnResize and OnShow only renew the
 * side padding. The last values stay in the members, where OnResize compares them and other code
 * can read them.
 */
#include "framework/adaptation/SafeAreaSizer.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/adaptation/AdaptComp.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"

namespace game
{

SafeAreaSizer::SafeAreaSizer()
{
    Fit();
    ThisDevice().resized.Connect(this, &SafeAreaSizer::Fit);
}

static float PaddingOf(const Node& screen)
{
    // App::UI is null before the kits are created, and its IsTablet callback may be unset; both
    // count as no tablet.
    const bool isTablet = App::UI && App::UI->IsTablet && App::UI->IsTablet();
    // Each side gets half of 15.4%: a screen 1000 units wide has 77 on the left and 77 on the
    // right.
    return isTablet ? screen.Area().Size().x * 0.15399998f * 0.5f : 0;
}

void SafeAreaSizer::Fit()
{
    const Device& device = ThisDevice();
    const float unit = device.UnitsPerPixel();
    _topVal = device.safeArea.top * unit;
    _bottomVal = device.safeArea.bottom * unit;
    LogKit::I(Format("[SafeAreaSizer] 原始值 TopVal: {0}, BottomVal: {1}", device.safeArea.top,
                     device.safeArea.bottom));
    LogKit::I(Format("[SafeAreaSizer] 纠正值 TopVal: {0}, BottomVal: {1}", _topVal, _bottomVal));

    _padding = PaddingOf(node);
    LogKit::I(Format("[SafeAreaSizer] 纠正值 Padding: {0}", _padding));
    for (const Ref<AdaptComp>& comp : node.GetAll<AdaptComp>()) // hidden ones, too
        comp->Adapt(_topVal, _bottomVal, _padding, _padding);
}

// UIKit::ReserveBottom changes the width of a screen, often while its bars slide in. So this must not touch
// their vertical position.
void SafeAreaSizer::OnResize()
{
    const float padding = PaddingOf(node);
    // Stores the new padding and compares the old one with it, so an unchanged width costs no
    // layout work.
    if (std::exchange(_padding, padding) == padding)
        return;
    LogKit::I(Format("[SafeAreaSizer] 纠正值 Padding: {0}", _padding));
    // Unlike Adapt, AdaptSides doesn't finish the node's running animations.
    for (const Ref<AdaptComp>& comp : node.GetAll<AdaptComp>())
        comp->AdaptSides(_padding, _padding);
}

} // namespace game
