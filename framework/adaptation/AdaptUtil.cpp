/*
 * Classifies the screen by its pixel proportions and by what the platform reports; nothing is
 * cached, so the answers follow a rotation.
 */
#include "framework/adaptation/AdaptUtil.h"

#include "engine/host/Device.h"
#include "sdk/core/device/PlatformUtils.h"
#include <algorithm>

namespace game
{

bool AdaptUtil::IsTablet()
{
    const engine::Vec2 pixels = engine::ThisDevice().pixels;
    const auto [shorter, longer] = std::minmax(pixels.x, pixels.y);
    const bool isWide = pixels.x / pixels.y >= 1280.f / 2340;
    // An upright 1536x2048 screen passes without the platform's word: 0.75 is wide enough, and
    // 2048 / 1536 is 1.33. An upright 1080x2340 one fails at 0.46.
    return isWide && (sdk::DeviceUtils::IsTablet() || (shorter >= 1000 && longer / shorter <= 1.6f));
}

bool AdaptUtil::IsPortrait()
{
    return !sdk::DisplayMetric::Get().IsLandscape();
}

} // namespace game
