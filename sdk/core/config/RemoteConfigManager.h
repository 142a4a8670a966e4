#pragma once

#include "engine/assets/Data.h"
#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include <map>
#include <optional>
#include <vector>

namespace sdk
{

enum class RemoteConfigLastFetchStatus { Success, Failure, Pending };

using RemoteConfigValues = std::map<std::string, engine::JsonText>;

// How the configuration stands after a fetch. It stays as it is, whatever comes later.
struct RemoteConfigSnapshot
{
    bool IsActive = false; // false until the SDK has started
    RemoteConfigLastFetchStatus LastFetchStatus = RemoteConfigLastFetchStatus::Pending; // of this program
    long long LastFetchTime = 0; // Unix ms; 0: not in this program
    RemoteConfigValues Values;   // that were last fetched, maybe in an earlier start
};

// The cloud service that has the values.
class IRemoteConfigService
{
public:
    virtual ~IRemoteConfigService() = default;

    // A JSON record, {"tile_config": {"theme": 2}}; none: it failed. The service may repeat an answer that is
    // younger than the interval. Both are seconds.
    virtual engine::Later<std::optional<std::string>> Fetch(float minimumInterval, float timeout) = 0;
};

// Which variant of an experiment this install has.
struct AbExperimentAssignment
{
    std::string AbPropertyKey; // "ab_board"
    std::string Variant;
    std::string ActivationEvent; // from which on it counts; empty: from the start
};

// Values, as JSON texts, that can be tuned without a new version of the app. The app has defaults; what the
// service last gave covers them, also in later starts: it is kept in fetched_config.json.
class RemoteConfigManager : public engine::Service
{
public:
    static RemoteConfigManager& Instance() { return engine::The<RemoteConfigManager>(); }

    void Prepare(); // what was last fetched holds, and the defaults

    // The first fetch; another one when the network comes back, an hour after the last at the earliest.
    void Initialize();

    engine::Task ForceFetch();              // now. Never throws: what was fetched before holds when it fails
    engine::Later<bool> FetchAndActivate(); // false at once while another one is under way

    // What was fetched, else the app's default, else `otherwise`.
    std::string GetString(const std::string& key, const std::string& otherwise) const;
    bool GetBool(const std::string& key, bool otherwise) const;
    long long GetLong(const std::string& key, long long otherwise) const;
    double GetDouble(const std::string& key, double otherwise) const;

    // A text that is no such record gives way to the app's default.
    template <class Record> Record GetObject(const std::string& key) const
    {
        Record record;
        if (!IsRead(engine::FromJson(GetString(key, "{}"), record), key))
            IsRead(engine::FromJson(DefaultOf(key).value_or("{}"), record = {}), key);
        return record;
    }

    // The present one, and then one after each fetch: ObserveConfigGetter().Calls(this, ..)
    engine::Value<RemoteConfigSnapshot>& ObserveConfigGetter() { return _snapshot; }

    // Covers the app's own default until it is cleared.
    void RegisterRuntimeDefaultValue(const std::string& key, const std::string& value);
    void ClearRuntimeDefaultValue(const std::string& key) { _runtimeDefaults.erase(key); }

    std::vector<AbExperimentAssignment> GetAbExperimentAssignments() const;

    // For the debug tools: {"tile_config [Remote]", "{..}"}, and how the last fetch went.
    std::map<std::string, std::string> AllData() const;

private:
    static bool IsRead(const engine::JsonResult& result, const std::string& key);
    std::optional<std::string> FetchedValueOf(const std::string& key) const;
    std::optional<std::string> DefaultOf(const std::string& key) const;
    engine::Later<bool> Fetch(float minimumInterval, float timeout);
    void Activate(const std::string& fetched);

    std::string _kept; // as it was fetched
    engine::Value<RemoteConfigSnapshot> _snapshot;
    std::map<std::string, std::string> _runtimeDefaults;
    bool _isFetching = false;
    double _lastFetchAfterReturn = -3600; // real time
};

} // namespace sdk
