/*
 * Applies the configured interstitial rules: Check tests the scene and then calls CanPreload for
 * the install age and the AdsChecker, while the minimum gap is looked up separately.
 */
#include "sdk/core/ads/InterstitialRules.h"

#include "engine/tasks/Clock.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"
#include <algorithm>

namespace sdk
{

int InterstitialRules::GetSceneImpGapInSeconds(const std::string& sceneName) const
{
    auto special = sp_scene.Items.find(sceneName);
    const int gap = special == sp_scene.Items.end()
                        ? imp_gap_s.value_or(KivoSdk::Deployment().FullscreenAdsMinInterval)
                        : special->second;
    // Holds for each source of the gap: a configured 2 becomes 5, and 3600 becomes 600.
    return std::clamp(gap, 5, 600);
}

bool InterstitialRules::CanPreload(const AdsChecker& validator) const
{
    const long long age = engine::Clock::UnixMs() - KivoSettings::Instance().FirstInstallTime;
    const bool isNew = age >= 0 && age / 1000 < free_s; // age < 0: the clock was ahead at the first start
    return !isNew && Allows(validator);
}

AdCause InterstitialRules::Check(const std::string& sceneName, const AdsChecker& validator) const
{
    // Passes before the other rules, so this scene works even within free_s of the install.
    if (sceneName == "diagnostic")
        return AdCause::Success;
    if (!ignore_scene_check && !std::ranges::count(scene.Items, sceneName))
        return AdCause::DisabledScene;
    return CanPreload(validator) ? AdCause::Success : AdCause::InvalidRequest;
}

} // namespace sdk
