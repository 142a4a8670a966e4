#pragma once

#include "engine/assets/Data.h"
#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/values/KivoValue.h"
#include <map>
#include <optional>
#include <vector>

namespace sdk
{

enum class RemoteConfigLastFetchStatus { Success, Failure, Pending };

using RemoteConfigValues = std::map<std::string, engine::JsonText>;

// The remote config values after a fetch, and how it went. Later fetches create a new snapshot.
struct RemoteConfigSnapshot
{
    bool IsActive = false; // false until Prepare has run
    RemoteConfigLastFetchStatus LastFetchStatus = RemoteConfigLastFetchStatus::Pending; // in this run
    long long LastFetchTime = 0; // Unix ms; 0: none in this run
    bool IsFetched = false;      // has any fetch of this run succeeded?
    RemoteConfigValues Values;   // last fetched, possibly in an earlier run
};

// The cloud service that provides the remote config values.
class IRemoteConfigService
{
public:
    virtual ~IRemoteConfigService() = default;

    // Returns a JSON object with all values, {"tile_config": {"theme": 2}}, "" if there are none to fetch, or
    // nullopt on failure. May return a cached response that is younger than `minimumInterval`. Both
    // parameters are in seconds.
    virtual engine::Future<std::optional<std::string>> Fetch(float minimumInterval, float timeout) = 0;

    // Adds facts about this install, by which the service may select its values, to those of earlier calls.
    // RemoteConfigManager::Initialize adds the numbers "app_build", "sdk_build" and "device_memory_mb", and the
    // text "os_version".
    virtual void SetCustomSignals(const KivoMap& /*signals*/) {}
};

// The variant of an A/B experiment that this install is assigned to.
struct AbExperimentAssignment
{
    std::string AbPropertyKey; // "ab_board"
    std::string Variant;
    std::string ActivationEvent; // event that activates the variant; empty: active at once
};

// Fetches remote config values, which are JSON, and caches them in fetched_config.json for later runs.
// Fetched values override the app's defaults (AppSpec::RemoteConfigDefaults).
class RemoteConfigManager : public engine::Service
{
public:
    static RemoteConfigManager& Instance() { return engine::The<RemoteConfigManager>(); }

    void Prepare(); // loads the cached values

    // Starts the first fetch, and another one when the network returns, at most once an hour.
    void Initialize();

    engine::Task ForceFetch();               // ignores the minimum interval; never throws
    engine::Future<bool> FetchAndActivate(); // false if it failed or another fetch is running

    // Return the fetched value, else the app's default, else `defaultValue`.
    std::string GetString(const std::string& key, const std::string& defaultValue) const;
    bool GetBool(const std::string& key, bool defaultValue) const;
    long long GetLong(const std::string& key, long long defaultValue) const;
    double GetDouble(const std::string& key, double defaultValue) const;

    // Parses the JSON value into a Record. If it can't be parsed, returns the app's default. Unlike in the
    // functions above, a run-time default overrides the fetched value.
    template <class Record> Record GetObject(const std::string& key) const
    {
        Record record, byDefault;
        if (CheckParsed(engine::FromJson(JsonOf(key), record),
                        "GetRemoteConfig parse json error, key: " + key))
            return record;
        if (CheckParsed(engine::FromJson(SpecDefaultOf(key).value_or("{}"), byDefault),
                        "Fallback parse error, key: " + key))
            return byDefault;
        return {};
    }

    // Observers are called at once and after each fetch: ObserveConfigGetter().Connect(this, ..)
    engine::Value<RemoteConfigSnapshot>& ObserveConfigGetter() { return _snapshot; }

    // Overrides the app's default until it is cleared.
    void RegisterRuntimeDefaultValue(const std::string& key, const std::string& value);
    void ClearRuntimeDefaultValue(const std::string& key) { _runtimeDefaults.erase(key); }

    void SetCustomSignals(const KivoMap& signals); // see IRemoteConfigService

    std::vector<AbExperimentAssignment> GetAbExperimentAssignments() const;

    // For the debug tools: all values, {"tile_config [Remote]", "{..}"}, and how the last fetch went.
    std::map<std::string, std::string> AllData() const;

private:
    static bool CheckParsed(const engine::JsonResult& result, const std::string& failure);
    std::string JsonOf(const std::string& key) const;
    std::optional<std::string> FetchedValueOf(const std::string& key) const;
    std::optional<std::string> DefaultOf(const std::string& key) const;
    static std::optional<std::string> SpecDefaultOf(const std::string& key);
    engine::Task FetchAfterReturn();
    engine::Future<bool> Fetch(float minimumInterval, float timeout);
    void Activate(const std::optional<std::string>& fetched);

    std::string _cachedJson; // the last fetched JSON
    engine::Value<RemoteConfigSnapshot> _snapshot;
    std::map<std::string, std::string> _runtimeDefaults;
    bool _isFetching = false;
    double _lastFetchAfterReturn = -3600; // fetch triggered by the network, in Clock::Real() seconds
};

} // namespace sdk
