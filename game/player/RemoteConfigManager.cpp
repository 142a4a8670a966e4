/*
 * Keeps typed copies of the remote config values. They start from the defaults in the SDK spec and
 * are replaced through OnFetch when the SDK reports a snapshot. Fields pairs each key with its
 * record; loading defaults, refreshing and listing each pass it a different callback. After a
 * successful fetch, _isRemoteConfigFetched blocks further refreshes until
 * ForceFetchAllRemoteConfigs clears it.
 */
#include "game/player/RemoteConfigManager.h"

#include "engine/assets/Data.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "game/player/EventDefines.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/start/KivoSdk.h"

namespace game
{

RemoteConfigManager::RemoteConfigManager()
{
    // Must come before connecting: defaults read later would overwrite values from a snapshot.
    ReadDefaults();
    sdk::RemoteConfigManager::Instance().ObserveConfigGetter().Connect(this, &RemoteConfigManager::OnFetch);
    LogKit::I("RemoteConfigManager Init...");
}

void RemoteConfigManager::ReadDefaults()
{
    const sdk::RemoteConfigValues& defaults = sdk::KivoSdk::Spec().RemoteConfigDefaults;
    auto read = [&](const std::string& key, auto& record) {
        constexpr bool isOptional = requires { record.reset(); }; // std::nullopt until it is refreshed
        if (auto own = defaults.find(key); own != defaults.end() && !isOptional)
            FromJson(own->second.text, record);
    };
    Fields(read);
}

// An active snapshot whose fetch did not succeed still refreshes the records, but leaves the flag
// false and sends no event, so the next active snapshot is used as well.
void RemoteConfigManager::OnFetch(const sdk::RemoteConfigSnapshot& now)
{
    if (!now.IsActive)
        return LogKit::W("Remote config is not active, skipping fetch.");
    const bool isFetched = now.LastFetchStatus == sdk::RemoteConfigLastFetchStatus::Success;
    if (isFetched)
        LogKit::I("Remote config fetched successfully. Refreshing analytics config.");
    else if (now.LastFetchStatus == sdk::RemoteConfigLastFetchStatus::Failure)
        LogKit::W("Remote config fetch failed or not successful. LastFetchStatus: " +
                  ToText(now.LastFetchStatus));
    if (_isRemoteConfigFetched)
        return;
    RefreshAllCachedConfigs();
    // Set before the event, so that a listener that forces a new fetch does not have its cleared
    // flag overwritten.
    _isRemoteConfigFetched = isFetched;
    if (isFetched)
        App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
}

// A config with missing or invalid JSON keeps its previous values.
void RemoteConfigManager::RefreshAllCachedConfigs()
{
    auto refresh = [](const std::string& key, auto& record) {
        std::string text = sdk::RemoteConfigManager::Instance().GetString(key, "");
        LogKit::I("Fetch Remote config data key:" + key + " value:" + text + ".");
        if (text.empty())
            return LogKit::W("Refresh config class key:" + key + " failed, jsonStr is empty.");
        // Parsed into a new record, so an error halfway leaves the old one intact.
        std::remove_reference_t<decltype(record)> next;
        if (std::string error = FromJson(text, next).error; !error.empty())
            return LogKit::E("Refresh config class key:" + key + " failed, error:" + error);
        record = next;
        LogKit::I("Successfully refreshed config class for key:" + key + ".");
    };
    Fields(refresh);
}

// Lists the SDK's raw text, not the parsed records, so a value that failed to parse shows up, too.
std::vector<std::pair<std::string, std::string>> RemoteConfigManager::GetAllRemoteConfigData()
{
    std::vector<std::pair<std::string, std::string>> all;
    auto add = [&](const std::string& key, const auto&) {
        all.emplace_back(key, sdk::RemoteConfigManager::Instance().GetString(key, ""));
    };
    Fields(add);
    return all;
}

void RemoteConfigManager::ForceFetchAllRemoteConfigs()
{
    LogKit::I("Force fetching all remote configs...");
    // Cleared before the fetch starts: while it is true, OnFetch ignores new values.
    _isRemoteConfigFetched = false;
    sdk::RemoteConfigManager::Instance().ForceFetch();
}

} // namespace game
