#pragma once

#include "engine/assets/Data.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include <map>

namespace sdk
{

enum class RemoteConfigLastFetchStatus { Success, Failure, Pending };

// How the configuration stands after a fetch.
struct RemoteConfigSnapshot
{
    bool IsActive = false; // false until the SDK has started
    RemoteConfigLastFetchStatus LastFetchStatus = RemoteConfigLastFetchStatus::Pending; // of this program
    std::map<std::string, engine::JsonText> Values;                                     // that were fetched
};

// Values, as JSON texts, that can be tuned without a new version of the app. The app has defaults; others are
// fetched from a file beside the saved data, remote_config.json:
//     {"tile_config": {"theme": 2}}
class RemoteConfigManager : public engine::Service
{
public:
    static RemoteConfigManager& Instance() { return engine::The<RemoteConfigManager>(); }

    void Prepare();    // the defaults hold
    void Initialize(); // the first fetch

    // Fetches now. What was fetched before holds when that fails.
    engine::Task ForceFetch();

    std::string GetString(const std::string& key, const std::string& otherwise) const;

    // The present one, and then one after each fetch: ObserveConfigGetter().Calls(this, ..)
    engine::Value<RemoteConfigSnapshot>& ObserveConfigGetter() { return _snapshot; }

private:
    void FetchAndActivate();

    engine::Value<RemoteConfigSnapshot> _snapshot;
};

} // namespace sdk
