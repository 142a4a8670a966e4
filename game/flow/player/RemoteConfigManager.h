#pragma once

#include "framework/core/Singleton.h"
#include <optional>
#include <string>
#include <vector>

namespace game
{

struct RemoteEconomyConfig
{
    int initial_coin = 400;
    int level_reward = 25;
    int ad_reward = 50;
    int hammer_price = 200, hint_price = 150, undo_price = 50, shuffle_price = 300;
    float ad_multiplier = 2, hard_multiplier = 3, super_multiplier = 5; // of the level's reward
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

// Of each prop: how often a day an advertisement gives some, and how many one purchase gives.
struct RemotePropAddConfig
{
    bool enable = true; // the advertisements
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
    int validation = 0; // stages to clear before it opens
    int undo_unlock = 4, hammer_unlock = 6, hint_unlock = 2, shuffle_unlock = 8; // levels

    void Fields(auto& field)
    {
        field("enable", enable), field("validation", validation), field("undo_unlock", undo_unlock);
        field("hammer_unlock", hammer_unlock), field("hint_unlock", hint_unlock);
        field("shuffle_unlock", shuffle_unlock);
    }
};

struct RemoteBackHomeConfig
{
    int validation = 5; // the Journey level from which on each win leads back to the page

    void Fields(auto& field) { field("validation", validation); }
};

// Advertisements between two games or stages.
struct RemoteIadsConfig
{
    int validation = 0; // stages to clear before the first
    int imp_gap_s = 0;  // seconds between two

    void Fields(auto& field) { field("validation", validation), field("imp_gap_s", imp_gap_s); }
};

// The banner below the board.
struct RemoteBadsConfig
{
    int win_count = 0; // stages to clear before it comes

    void Fields(auto& field) { field("win_count", win_count); }
};

// When the player is asked for a rating, for the first time and again: days and cleared stages since the
// start or the last time.
struct RemoteRateUsConfig
{
    int first_gap_days = 0, first_levels = 7;
    int follow_gap_days = 7, follow_levels = 3;
    int interval_in_app = 3; // seconds between five stars and the store's own question

    void Fields(auto& field)
    {
        field("first_gap_days", first_gap_days), field("first_levels", first_levels);
        field("follow_gap_days", follow_gap_days), field("follow_levels", follow_levels);
        field("interval_in_app", interval_in_app);
    }
};

// Coins at the end of a game of Classic, for each stage; later stages are worth more.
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

// Where newer levels are: the versions of each style are folders below its prefix.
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
    int theme = 0; // nothing goes by it yet

    void Fields(auto& field) { field("theme", theme); }
};

struct RemoteTileFaceConfig
{
    std::string style;

    void Fields(auto& field) { field("style", style); }
};

struct RemoteHighlightConfig
{
    enum class Type { Highlight, Shake } type = Type::Shake; // how tiles of one face answer a press

    void Fields(auto& field) { field("type", type); }
};

// Values that designers tune from afar: `RemoteConfigManager::Instance().economy.hint_price`. Read them anew
// at every use: the first fetch of each start may change them and then raises OnRemoteConfigFetched.
class RemoteConfigManager : public Singleton<RemoteConfigManager>
{
public:
    RemoteConfigManager();

    RemoteBadsConfig bads;
    RemoteIadsConfig iads;
    std::optional<RemoteRateUsConfig> rateUs; // none: nobody is asked
    RemoteJourneyConfig journey;
    RemoteBackHomeConfig backHome;
    RemoteEconomyConfig economy;
    RemotePropAddConfig propAdd;
    RemoteEndlessRewardConfig endlessReward;
    std::optional<RemoteLevelConfig> level; // none: there is no word of any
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

    // For developers: the name and the present JSON text of each.
    std::vector<std::pair<std::string, std::string>> GetAllRemoteConfigData();
    void ForceFetchAllRemoteConfigs(); // and use what comes

private:
    void RefreshAllCachedConfigs();

    bool _isRemoteConfigFetched = false;
};

} // namespace game
