#include "framework/adaptation/SafeAreaSizer.h"

#include "engine/core/Format.h"
#include "engine/host/Device.h"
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

void SafeAreaSizer::Fit()
{
    const Device& device = ThisDevice();
    const float unit = device.UnitsPerPixel();
    _topVal = device.safeArea.top * unit;
    _bottomVal = device.safeArea.bottom * unit;
    LogKit::I(Format("[SafeAreaSizer] 原始值 TopVal: {0}, BottomVal: {1}", device.safeArea.top,
                     device.safeArea.bottom));
    LogKit::I(Format("[SafeAreaSizer] 纠正值 TopVal: {0}, BottomVal: {1}", _topVal, _bottomVal));

    _padding = App::UI->IsTablet && App::UI->IsTablet() ? CalTabletPadding(device.Canvas().x) : 0;
    for (const Ref<AdaptComp>& comp : node.GetAll<AdaptComp>()) // hidden ones, too
        comp->Adapt(_topVal, _bottomVal, _padding, _padding);
}

} // namespace game
