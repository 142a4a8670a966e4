#pragma once

#include "framework/core/Singleton.h"
#include <optional>
#include <string>
#include <vector>

namespace sdk
{
struct RemoteConfigSnapshot;
}

namespace game
{

struct RemoteEconomyConfig
{
    int initial_coin = 400;
    int level_reward = 25;
    int ad_reward = 50;
    int hammer_price = 200, hint_price = 150, undo_price = 50, shuffle_price = 300; // at least 1 coin
    float ad_multiplier = 2, hard_multiplier = 3, super_multiplier = 5;             // factors on level_reward
    bool revive_ad_enabled = true;

    void Fields(auto& field)
    {
        field("initial_coin", initial_coin), field("level_reward", level_reward);
        field("ad_reward", ad_reward), field("hammer_price", hammer_price), field("hint_price", hint_price);
        field("undo_price", undo_price), field("shuffle_price", shuffle_price);
        field("ad_multiplier", ad_multiplier), field("hard_multiplier", hard_multiplier);
        field("super_multiplier", super_multiplier), field("revive_ad_enabled", revive_ad_enabled);
    }
};

// Per prop: free ads per day (_chance), and how many props one purchase or ad gives (_count).
struct RemotePropAddConfig
{
    bool enable = true; // the daily free ads
    int hint_chance = 1, hint_count = 1;
    int hammer_chance = 1, hammer_count = 1;
    int undo_chance = 1, undo_count = 1;
    int shuffle_chance = 1, shuffle_count = 1;

    void Fields(auto& field)
    {
        field("enable", enable), field("hint_chance", hint_chance), field("hint_count", hint_count);
        field("hammer_chance", hammer_chance), field("hammer_count", hammer_count);
        field("undo_chance", undo_chance), field("undo_count", undo_count);
        field("shuffle_chance", shuffle_chance), field("shuffle_count", shuffle_count);
    }
};

struct RemoteJourneyConfig
{
    bool enable = false;
    int validation = 0; // Classic stages to clear before the Journey unlocks
    // The number of the stage, counted over all games, at which a prop unlocks.
    int undo_unlock = 4, hammer_unlock = 6, hint_unlock = 2, shuffle_unlock = 8;

    void Fields(auto& field)
    {
        field("enable", enable), field("validation", validation), field("undo_unlock", undo_unlock);
        field("hammer_unlock", hammer_unlock), field("hint_unlock", hint_unlock);
        field("shuffle_unlock", shuffle_unlock);
    }
};

struct RemoteBackHomeConfig
{
    int validation = 5; // from this Journey level on, each win returns to the menu

    void Fields(auto& field) { field("validation", validation); }
};

// Interstitial ads between games or stages. The SDK reads further values from "iads_config", but they don't
// affect when this game shows ads.
struct RemoteIadsConfig
{
    int validation = 0; // stages to clear before the first ad
    int imp_gap_s = 0;  // minimum seconds between two ads

    void Fields(auto& field) { field("validation", validation), field("imp_gap_s", imp_gap_s); }
};

// The banner ad below the board.
struct RemoteBadsConfig
{
    int win_count = 0; // stages to clear before it is shown

    void Fields(auto& field) { field("win_count", win_count); }
};

// When RatingView is shown. first_*: days since the installation and cleared stages before the first time;
// follow_*: the same between two times.
struct RemoteRateUsConfig
{
    int first_gap_days = 0, first_levels = 7;
    int follow_gap_days = 7, follow_levels = 3;
    int interval_in_app = 3; // seconds between a 5-star rating and the store's review dialog

    void Fields(auto& field)
    {
        field("first_gap_days", first_gap_days), field("first_levels", first_levels);
        field("follow_gap_days", follow_gap_days), field("follow_levels", follow_levels);
        field("interval_in_app", interval_in_app);
    }
};

// Coins per stage at the end of a Classic game. The higher growth_number, the more later stages are worth.
struct RemoteEndlessRewardConfig
{
    int easy = 10, normal = 15, hard = 20;
    float growth_number = 0.2f;

    void Fields(auto& field)
    {
        field("easy", easy), field("normal", normal), field("hard", hard);
        field("growth_number", growth_number);
    }
};

// Where newer levels are on the content server: each version (cfg_ver) is a folder below its prefix.
struct RemoteLevelConfig
{
    bool enable = true;
    std::string prefix, cfg_ver;                 // of the Journey
    std::string classic_prefix, classic_cfg_ver; // of Classic

    void Fields(auto& field)
    {
        field("enable", enable), field("prefix", prefix), field("cfg_ver", cfg_ver);
        field("classic_prefix", classic_prefix), field("classic_cfg_ver", classic_cfg_ver);
    }
};

struct RemoteTileConfig
{
    int theme = 0; // not used yet

    void Fields(auto& field) { field("theme", theme); }
};

struct RemoteTileFaceConfig
{
    std::string style; // "number": tiles with Arabic instead of Chinese numerals

    void Fields(auto& field) { field("style", style); }
};

struct RemoteHighlightConfig
{
    enum class Type { Highlight, Shake } type = Type::Shake; // shown when a tapped tile has no match

    void Fields(auto& field) { field("type", type); }
};

// The game's remote config: `RemoteConfigManager::Instance().economy.hint_price`. Don't cache values: the
// first fetch after each start may change them, and then sends OnRemoteConfigFetched. To tune the game, edit
// RemoteConfigDefaults in assets/Resources/AppSpec.json: it overrides the defaults above. A record from
// the remote config replaces the whole record there: values that it lacks get the defaults above.
class RemoteConfigManager : public Singleton<RemoteConfigManager>
{
public:
    RemoteConfigManager();

    // An optional record is std::nullopt until there is valid JSON for it. Later invalid JSON keeps it.
    std::optional<RemoteBadsConfig> bads;     // std::nullopt: no banner
    std::optional<RemoteIadsConfig> iads;     // std::nullopt: no interstitial ads
    std::optional<RemoteRateUsConfig> rateUs; // std::nullopt: no rating popups
    RemoteJourneyConfig journey;
    RemoteBackHomeConfig backHome;
    RemoteEconomyConfig economy;
    RemotePropAddConfig propAdd;
    RemoteEndlessRewardConfig endlessReward;
    std::optional<RemoteLevelConfig> level; // std::nullopt: not configured
    RemoteTileConfig tile;
    RemoteTileFaceConfig tileFace;
    RemoteHighlightConfig highlight;

    void Fields(auto& field)
    {
        field("bads_config", bads), field("iads_config", iads), field("rate_us_config", rateUs);
        field("journey_config", journey), field("back_home_config", backHome);
        field("economy_config", economy), field("prop_add_config", propAdd);
        field("endless_reward_config", endlessReward), field("level_config", level);
        field("tile_config", tile), field("tiles_face_config", tileFace);
        field("highlight_config", highlight);
    }

    // For the debug view: the key and current JSON text of each config.
    std::vector<std::pair<std::string, std::string>> GetAllRemoteConfigData();
    void ForceFetchAllRemoteConfigs(); // fetches again and applies the result

private:
    void ReadDefaults();
    void OnFetch(const sdk::RemoteConfigSnapshot& now); // also called once at the start
    void RefreshAllCachedConfigs();

    bool _isRemoteConfigFetched = false;
};

} // namespace game
