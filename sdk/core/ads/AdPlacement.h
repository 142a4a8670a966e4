#pragma once

#include "sdk/core/ads/AdTypes.h"
#include "sdk/core/values/TextLists.h"
#include <optional>

namespace sdk
{

// What remote configuration says of the pauses of a game: "iads_config", "nads_config". It is
// `AdInterstitialConfig` and `AdNativeInterstitialConfig`; rewards and banners have no rules here.
struct AdPlacement
{
    int free_s = 600;                // after the install nobody sees one for so long
    PipeSeparatedStringList scene;   // where one may come: "level_start|next_stage"
    StringToIntDictionary sp_scene;  // seconds between two, where they differ: "game_start:60"
    std::optional<int> imp_gap_s;    // seconds between two; none: what the app says
    bool ignore_scene_check = false; // it may come anywhere

    AdCause Check(const std::string& at, const AdsChecker& validator = {}) const;
    bool CanPreload(const AdsChecker& validator = {}) const;
    int GetSceneImpGapInSeconds(const std::string& at) const; // 5 to 600

    void Fields(auto& field)
    {
        field("free_s", free_s), field("scene", scene), field("sp_scene", sp_scene);
        field("imp_gap_s", imp_gap_s), field("ignore_scene_check", ignore_scene_check);
    }
};

} // namespace sdk
