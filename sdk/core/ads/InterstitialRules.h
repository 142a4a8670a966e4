#pragma once

#include "sdk/core/ads/AdTypes.h"
#include "sdk/core/values/TextLists.h"
#include <optional>

namespace sdk
{

// Rules for interstitial ads from remote config: "iads_config", and "nads_config" for native ones. Rewarded
// ads and banners have no rules.
struct InterstitialRules
{
    int free_s = 600;                // seconds after the install before the first ad
    PipeSeparatedStringList scene;   // scenes that allow ads: "level_start|next_stage"
    StringToIntDictionary sp_scene;  // minimum interval by scene, overrides imp_gap_s: "game_start:60"
    std::optional<int> imp_gap_s;    // minimum interval in seconds; nullopt: FullscreenAdsMinInterval
    bool ignore_scene_check = false; // allow ads in all scenes

    AdCause Check(const std::string& sceneName, const AdsChecker& validator = {}) const;
    bool CanPreload(const AdsChecker& validator = {}) const;
    int GetSceneImpGapInSeconds(const std::string& sceneName) const; // clamped to 5..600

    void Fields(auto& field)
    {
        field("free_s", free_s), field("scene", scene), field("sp_scene", sp_scene);
        field("imp_gap_s", imp_gap_s), field("ignore_scene_check", ignore_scene_check);
    }
};

} // namespace sdk
