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
    std::map<std::string, engine::JsonText> Values; // that were last fetched, maybe in an earlier start
};

// Values, as JSON texts, that can be tuned without a new version of the app. The app has defaults; others are
// fetched from a file beside the saved data, remote_config.json:
//     {"tile_config": {"theme": 2}}
// What was last fetched is kept in fetched_config.json, and holds until the next fetch succeeds, also in later
// starts.
class RemoteConfigManager : public engine::Service
{
public:
    static RemoteConfigManager& Instance() { return engine::The<RemoteConfigManager>(); }

    void Prepare();    // what was last fetched holds, and the defaults
    void Initialize(); // the first fetch

    // Fetches now. What was fetched before holds when that fails.
    engine::Task ForceFetch();

    std::string GetString(const std::string& key, const std::string& otherwise) const;

    // The present one, and then one after each fetch: ObserveConfigGetter().Calls(this, ..)
    engine::Value<RemoteConfigSnapshot>& ObserveConfigGetter() { return _snapshot; }

private:
    void FetchAndActivate();
    void Keep(const std::string& fetched);

    std::string _kept; // as it was fetched
    engine::Value<RemoteConfigSnapshot> _snapshot;
};

} // namespace sdk
