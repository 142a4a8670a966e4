/*
 * Keeps the remote config values in one snapshot, filled first from a cache file and then by
 * fetches from the platform's service, and answers typed lookups from it. Fetches go through
 * Fetch, which lets one run at a time, and end in Activate, which builds the next snapshot,
 * updates the cache file and informs the observers. The getters fall back from the fetched value
 * to the app's defaults. Prepare has to run before Initialize: Activate copies the current
 * snapshot, so cached values and IsActive survive a failed fetch only if Prepare has set them.
 */
#include "sdk/core/config/RemoteConfigManager.h"

#include "engine/host/Device.h"
#include "engine/host/FileWriter.h"
#include "engine/host/Files.h"
#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/KivoSettings.h"
#include <algorithm>
#include <unistd.h>

namespace sdk
{

using engine::Format;
using engine::Future;

static constexpr auto Tag = "RemoteConfig";

// ---------------------------------------------------------------- fetching

static std::string CacheFilePath()
{
    return engine::ThisDevice().dataFolder + "/fetched_config.json";
}

// Returns nullopt and reports the error if the JSON can't be parsed.
static std::optional<RemoteConfigValues> ParseConfigValues(const std::string& text,
                                                           const std::string& failure)
{
    RemoteConfigValues values;
    engine::JsonResult result = engine::FromJson(text, values);
    if (result)
        return values;
    KivoSdk::CrashCaptured(
        {.Type = Tag, .Message = failure + " " + result.error, .ReportToCrashReporter = true});
    return {};
}

void RemoteConfigManager::Prepare()
{
    // Status, time and IsFetched keep their initial values, because cached values don't count as a
    // fetch of this run.
    RemoteConfigSnapshot first{.IsActive = true};
    // An empty object parses to no values, so a first start without a cache file isn't reported as
    // damaged.
    _cachedJson = "{}";
    if (!engine::ThisDevice().dataFolder.empty())
        _cachedJson = engine::Files::Read(CacheFilePath()).value_or("{}");
    // If the cache is damaged, Values stays empty and the getters use the defaults. _cachedJson
    // keeps the damaged text, so the next fetch that parses differs from it and replaces the file.
    if (auto values =
            ParseConfigValues(_cachedJson, "Cached remote config is damaged. Default values will be used!"))
        first.Values = std::move(*values);
    _snapshot.Set(std::move(first));
}

void RemoteConfigManager::Initialize()
{
    const std::string build = KivoSettings::Instance().BuildNumber.Get();
    // Sent before the first fetch, so that the service can already select values by them. A build
    // number that isn't numeric becomes 0. Memory is pages times page size in MiB: 1,048,576 pages
    // of 4096 bytes, shifted right by 20, give 4096. The cast keeps the product in 64 bits.
    SetCustomSignals({{"app_build", engine::ParseNumber<long long>(build).value_or(0)},
                      {"sdk_build", KivoSdk::VersionCode},
                      {"device_memory_mb", (long long)sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGE_SIZE) >> 20},
                      {"os_version", PlatformUtils::GetDeviceInfo().OSVersion}});
    FetchAndActivate();
    auto fetchAgain = [this](const ConnectivityTrack& track) {
        // Only a change from no network to some network counts, not one from Wi-Fi to mobile data.
        const bool isBack = !track.First() && track.LastPrimaryNetwork() == NetworkConnection::None &&
                            track.PrimaryNetwork() != NetworkConnection::None;
        const double now = engine::Clock::Real();
        // The field starts at -3600, so the first return passes. After a fetch at 100 s, a return
        // at 2000 s is skipped and one at 3700 s fetches again.
        if (!isBack || now - _lastFetchAfterReturn < 3600)
            return;
        _lastFetchAfterReturn = now;
        FetchAfterReturn();
    };
    NetworkUtils::Instance().ObservableConnectivityTrack().Connect(this, fetchAgain);
}

engine::Task RemoteConfigManager::FetchAfterReturn()
{
    // Fetching at once would be skipped by the flag, and this return of the network would be lost.
    // Fetch clears the flag before Activate sets the snapshot, so this wakes up with the flag
    // cleared. It loops because another observer may have started a new fetch by then.
    while (_isFetching) // it began without a network, so it will probably fail
        co_await _snapshot;
    FetchAndActivate();
}

Future<bool> RemoteConfigManager::FetchAndActivate()
{
    Log::I("Prepare FetchAndActivate!", Tag);
    const long long interval = KivoSdk::Deployment().MinimumFetchRemoteConfigInterval; // ms
    // Limits the interval to between 15 minutes and 24 hours, then converts it to seconds: a
    // configured 0 becomes 900 s, and 3,600,000 ms become 3600 s.
    return Fetch(float(std::clamp(interval, 900'000LL, 86'400'000LL)) / 1000, 30);
}

engine::Task RemoteConfigManager::ForceFetch()
{
    // This too is skipped while another fetch is running.
    return Fetch(0, 20);
}

Future<bool> RemoteConfigManager::Fetch(float minimumInterval, float timeout)
{
    // Tests and sets the flag in one step. A skipped call leaves the snapshot alone, so observers
    // aren't called for it.
    if (std::exchange(_isFetching, true))
    {
        Log::I("FetchAndActivate skipped: already loading.", Tag);
        co_return false;
    }
    // Three cases reach Activate: nullopt for a failure or a missing service, "" for nothing to
    // fetch, or the JSON text.
    std::optional<std::string> fetched;
    try
    {
        if (auto service = PlatformServices::Find<IRemoteConfigService>())
        {
            auto response = service->Fetch(minimumInterval, timeout);
            // Index 0 means that the response came first. The extra second lets the service's own
            // timeout end the fetch before this one does.
            if (co_await engine::Any(response, engine::RealSeconds(timeout + 1)) == 0) // it may hang
                fetched = co_await response;
            // Thrown to share the report below. A missing service skips this and ends as a Failure
            // without a report.
            if (!fetched)
                throw std::runtime_error("The service failed or didn't answer");
        }
    }
    catch (const std::exception& error)
    {
        KivoSdk::CrashCaptured({Tag, "RemoteConfigManager: Exception in FetchAndActiveTask!", &error});
    }
    _isFetching = false; // observers of the new values may fetch again
    Activate(fetched);
    // Only parsed values count as success. A response of "" leads to Pending, and so to false.
    co_return _snapshot.Get().LastFetchStatus == RemoteConfigLastFetchStatus::Success;
}

void RemoteConfigManager::Activate(const std::optional<std::string>& fetched)
{
    // Starts from a copy, so a fetch without usable values keeps the earlier Values and IsFetched.
    RemoteConfigSnapshot next = _snapshot.Get();
    // Assumes the worst until the text has been parsed. An empty optional doesn't equal "", so it
    // gives Failure, as does text that can't be parsed.
    next.LastFetchStatus =
        fetched == "" ? RemoteConfigLastFetchStatus::Pending : RemoteConfigLastFetchStatus::Failure;
    next.LastFetchTime = engine::Clock::UnixMs();
    const std::string failure = "Unable to fetch remote config. Cached or default values will be used!";
    if (auto values = fetched && *fetched != "" ? ParseConfigValues(*fetched, failure) : std::nullopt)
    {
        next.LastFetchStatus = RemoteConfigLastFetchStatus::Success;
        next.IsFetched = true;
        next.Values = std::move(*values);
        // The exchange stores the new text and returns the old one, so an unchanged config isn't
        // written to the file again.
        if (std::exchange(_cachedJson, *fetched) != *fetched && !engine::ThisDevice().dataFolder.empty())
            engine::FileWriter::Instance().Write(CacheFilePath(), *fetched);
    }
    Log::I("FetchAndActiveTask result:" + engine::ToText(next.LastFetchStatus), Tag);
    const bool hasFailed = next.LastFetchStatus == RemoteConfigLastFetchStatus::Failure;
    Log::I(Format("RemoteConfig UpdateInfo Success! {0} {1} {2} None", next.LastFetchTime,
                  next.LastFetchStatus, hasFailed ? "Error" : "None"),
           Tag); // the last "None": the service doesn't report throttling
    // Set last, so that observers see the finished snapshot and the new cached text.
    _snapshot.Set(std::move(next));
}

// ---------------------------------------------------------------- reading

std::optional<std::string> RemoteConfigManager::FetchedValueOf(const std::string& key) const
{
    // Some keys have another name in the fetched values. The defaults are still looked up by the
    // original key.
    const auto& converted = KivoSdk::Spec().ConvertedKeys;
    auto other = converted.find(key);
    const RemoteConfigValues& values = _snapshot.Get().Values;
    auto found = values.find(other == converted.end() ? key : other->second);
    return found == values.end() ? std::nullopt : std::optional(found->second.text);
}

std::optional<std::string> RemoteConfigManager::DefaultOf(const std::string& key) const
{
    auto found = _runtimeDefaults.find(key);
    return found == _runtimeDefaults.end() ? SpecDefaultOf(key) : found->second;
}

std::optional<std::string> RemoteConfigManager::SpecDefaultOf(const std::string& key)
{
    const RemoteConfigValues& defaults = KivoSdk::Spec().RemoteConfigDefaults;
    auto found = defaults.find(key);
    return found == defaults.end() ? std::nullopt : std::optional(found->second.text);
}

void RemoteConfigManager::RegisterRuntimeDefaultValue(const std::string& key, const std::string& value)
{
    _runtimeDefaults[key] = value;
}

std::string RemoteConfigManager::GetString(const std::string& key, const std::string& defaultValue) const
{
    // The text isn't parsed here, so a fetched value wins even if it is empty or malformed. The
    // other getters go through Converted, which moves on to the default in that case.
    if (std::optional<std::string> fetched = FetchedValueOf(key))
        return *fetched;
    return DefaultOf(key).value_or(defaultValue);
}

// Returns the first value that can be parsed as this type.
template <class Value>
static Value Converted(const std::optional<std::string>& fetched, const std::optional<std::string>& byDefault,
                       const std::string& type, Value defaultValue)
{
    // With "abc" fetched and a default of "5", GetLong logs a warning and returns 5. Missing texts
    // are skipped without a warning.
    for (const auto* text : {&fetched, &byDefault})
    {
        if (!*text)
            continue;
        Value value{};
        const std::string error = engine::FromJson(**text, value).error;
        if (error.empty())
            return value;
        Log::W("Failed to get " + type + " value: " + error, Tag);
    }
    return defaultValue;
}

bool RemoteConfigManager::GetBool(const std::string& key, bool defaultValue) const
{
    return Converted(FetchedValueOf(key), DefaultOf(key), "bool", defaultValue);
}
long long RemoteConfigManager::GetLong(const std::string& key, long long defaultValue) const
{
    return Converted(FetchedValueOf(key), DefaultOf(key), "long", defaultValue);
}
double RemoteConfigManager::GetDouble(const std::string& key, double defaultValue) const
{
    return Converted(FetchedValueOf(key), DefaultOf(key), "double", defaultValue);
}

std::string RemoteConfigManager::JsonOf(const std::string& key) const
{
    // GetObject reads through this, so a run-time default hides the fetched value there. If it
    // can't be parsed, GetObject goes on to the spec default, not to the fetched value.
    auto found = _runtimeDefaults.find(key);
    return found == _runtimeDefaults.end() ? GetString(key, "{}") : found->second;
}

bool RemoteConfigManager::CheckParsed(const engine::JsonResult& result, const std::string& failure)
{
    if (!result.error.empty())
        Log::W(failure + ": " + result.error, Tag);
    return result.error.empty();
}

void RemoteConfigManager::SetCustomSignals(const KivoMap& signals)
{
    PlatformServices::Use<IRemoteConfigService>(
        [&](IRemoteConfigService& service) { service.SetCustomSignals(signals); });
}

// ---------------------------------------------------------------- experiments

// Parses all values with "kivo_ab_" in the key. {"board": "b|level_end"} is variant b of the experiment
// "board", activated by the event "level_end".
std::vector<AbExperimentAssignment> RemoteConfigManager::GetAbExperimentAssignments() const
{
    static const std::string mark = "kivo_ab_";
    constexpr size_t MaxNameLength = 20;
    std::vector<AbExperimentAssignment> assignments;
    for (const auto& [key, value] : _snapshot.Get().Values)
    {
        std::map<std::string, std::string> experiments;
        // The mark may be anywhere in the key. Values that aren't an object of texts are skipped
        // without a warning.
        if (key.find(mark) == key.npos || !engine::FromJson(value.text, experiments))
            continue;
        for (const auto& [experiment, text] : experiments)
        {
            std::string name = experiment;
            if (size_t at = name.find(mark); at != name.npos)
                name.erase(at, mark.size());
            // Without a bar, find returns npos, which min turns into the text's length. For
            // "b|level_end" bar is 1, so the variant is "b" and the event starts at 2. For "b"
            // both limits give 1, so the event is empty; substr would throw for a start beyond the
            // end.
            const size_t bar = std::min(text.find('|'), text.size());
            AbExperimentAssignment assignment{"ab_" + name, engine::Trim(text.substr(0, bar)),
                                              engine::Trim(text.substr(std::min(bar + 1, text.size())))};
            // Measured after the mark is removed and without the "ab_" prefix.
            if (name.size() > MaxNameLength)
                Log::W("abName(" + name + ") length is invalid! ", Tag);
            else if (assignment.Variant.empty())
                Log::W("ignore invalid AB assignment. key=" + key + ", value=" + text, Tag);
            else
                assignments.push_back(std::move(assignment));
        }
    }
    return assignments;
}

std::map<std::string, std::string> RemoteConfigManager::AllData() const
{
    const RemoteConfigSnapshot& now = _snapshot.Get();
    std::map<std::string, std::string> all;
    for (const auto& [key, value] : _runtimeDefaults)
        all[key + " [Default]"] = value;
    // try_emplace keeps a run-time default that was added above, in the same order of precedence
    // as DefaultOf.
    for (const auto& [key, value] : KivoSdk::Spec().RemoteConfigDefaults)
        all.try_emplace(key + " [Default]", value.text);
    for (const auto& [key, value] : now.Values)
    {
        // A fetched value replaces the default entry, so the list shows the value in use.
        all.erase(key + " [Default]");
        all[key + " [Remote]"] = value.text;
    }
    all["last_fetch_remote_config_time"] =
        engine::Clock::FormatDate("%m/%d/%Y %H:%M:%S", engine::Clock::Utc(now.LastFetchTime));
    all["last_fetch_remote_config_status"] = engine::ToText(now.LastFetchStatus);
    return all;
}

} // namespace sdk
