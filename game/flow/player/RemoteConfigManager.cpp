/*
 * Copies the SDK's remote config into the typed records: an observer set up in the constructor
 * parses the JSON text of each key named in Fields and replaces the matching record. The records
 * are refreshed before OnRemoteConfigFetched is raised, so listeners already read the new values.
 */
#include "game/flow/player/RemoteConfigManager.h"

#include "engine/assets/Data.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "game/flow/EventDefines.h"
#include "sdk/core/config/RemoteConfigManager.h"

namespace game
{

RemoteConfigManager::RemoteConfigManager()
{
    auto refresh = [this](const sdk::RemoteConfigSnapshot& now) {
        if (!now.IsActive || _isRemoteConfigFetched)
            return;
        RefreshAllCachedConfigs();
        // An active snapshot without a successful fetch still refreshes the records but leaves
        // this false, so later snapshots are handled too. The first success ends that.
        _isRemoteConfigFetched = now.LastFetchStatus == sdk::RemoteConfigLastFetchStatus::Success;
        if (_isRemoteConfigFetched)
            App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
    };
    sdk::RemoteConfigManager::Instance().ObserveConfigGetter().Calls(this, refresh);
}

// A damaged text leaves its record as it was.
void RemoteConfigManager::RefreshAllCachedConfigs()
{
    auto refresh = [](const std::string& key, auto& record) {
        std::string text = sdk::RemoteConfigManager::Instance().GetString(key, "");
        if (text.empty())
            return LogKit::W("Refresh config class key:" + key + " failed, jsonStr is empty.");
        // A separate record takes the parse, so an error halfway through can't leave a mix of old
        // and new values.
        std::remove_reference_t<decltype(record)> next;
        if (std::string error = FromJson(text, next).error; !error.empty())
            return LogKit::E("Refresh config class key:" + key + " failed, error:" + error);
        record = next;
    };
    Fields(refresh);
}

} // namespace game
