/*
 * Connects to the signals of other services and passes their news to KivoAnalytics as exceptions,
 * user properties or events. ObserveCrashes handles crash records only, and ObserveAll starts the
 * rest. For experiments, ReportExperiments either sets the variant or notes the awaited event in
 * _activationEvents. Activate runs for each event sent, adds the experiments that waited for it to
 * _activated, stores that set and calls ReportExperiments again.
 */
#include "sdk/core/analytics/AnalyticsObserver.h"

#include "engine/values/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/values/Dates.h"
#include "sdk/core/values/Hash.h"
#include "sdk/core/values/TextLists.h"

namespace sdk
{

static const PropertyKey ActivatedKey = PropertyKey::General("ab_activated"); // "ab_board|ab_coins"

static void SetUserProperty(const std::string& key, const std::string& value)
{
    KivoAnalytics::Instance().SetUserProperty(key, value);
}

void AnalyticsObserver::ObserveCrashes()
{
    KivoSdk::Crashes().Connect(this, [](const CrashRecord& record) {
        if (!record.ReportToCrashReporter)
            return;
        KivoAnalytics::Instance().LogException(std::runtime_error(record.Message));
        // The cause is logged as a second exception, after the message.
        if (record.Cause)
            KivoAnalytics::Instance().LogException(*record.Cause);
    });
}

void AnalyticsObserver::ObserveAll()
{
    SetUserProperty("att_status", "authorized"); // only iOS has a tracking prompt (ATT)
    ReportBucketGroup();
    NetworkUtils::Instance().ObservableConnectivityTrack().Connect(this, &AnalyticsObserver::ReportNetwork);
    NotificationManager::Instance().ObservableNotificationStatus().Connect(
        this, [](const std::string& status) {
            if (!status.empty())
                SetUserProperty("noti_perm", status);
        });

    // Must be loaded before the two connections below: otherwise experiments activated in an
    // earlier run would wait for their event again, and Activate would overwrite the stored list
    // with a shorter one.
    for (const std::string& name : PipeSeparatedStringList::Parse(AppProperty::Get(ActivatedKey, "")).Items)
        _activated.insert(name);
    RemoteConfigManager::Instance().ObserveConfigGetter().Connect(this,
                                                                  &AnalyticsObserver::ReportExperiments);
    KivoAnalytics::Instance().eventSent.Connect(this, &AnalyticsObserver::Activate);
}

// ---------------------------------------------------------------- networks

void AnalyticsObserver::ReportNetwork(const ConnectivityTrack& track)
{
    static const PropertyKey OfflineDateKey = PropertyKey::DeviceScopeGeneral("latest_kivo_offline_date");
    if (track.UpdateCount == 0)
        return;
    SetUserProperty("network", NetworkUtils::NameOf(track.ActiveNetworks));
    const int today = DateTimeUtils::yyyyMMddUtcNum();
    // The property follows every update, but the offline event is logged at most once per UTC day.
    if (track.PrimaryNetwork() != NetworkConnection::None || AppProperty::Get(OfflineDateKey, 0) == today)
        return;
    AppProperty::Set(OfflineDateKey, today);
    const std::string before = track.First() ? "not_set" : NetworkUtils::NameOf(track.LastActiveNetworks);
    KivoAnalytics::Instance().LogEvent("kivo_offline", {{"from", before}});
}

// ---------------------------------------------------------------- experiments

// Assigns the install to one of 256 A/B test groups, "00" to "FF", which it keeps.
void AnalyticsObserver::ReportBucketGroup()
{
    static const PropertyKey Key = PropertyKey::General("analytics_bucket_group");
    int group = AppProperty::Get(Key, -1);
    // Covers a group not stored yet, -1, and stored numbers outside the range, which would index
    // past Digits below.
    if (group < 0 || group > 255)
    {
        const std::string id = AppProperty::Get(PropertyKey::DeviceScopeGeneral("device_id"), "");
        // The low byte of the hash, 0 to 255. It depends only on the id, so the same id leads to
        // the same group again.
        group = int(Murmur3::Hash32(id, 0) & 0xFF);
        AppProperty::Set(Key, group);
    }
    constexpr char Digits[] = "0123456789ABCDEF";
    // Two hex digits: 167 is 10 * 16 + 7 and gives "A7".
    SetUserProperty("kivo_ab_group", {Digits[group / 16], Digits[group % 16]});
}

// Sets A/B experiment variants as user properties; those with an activation event wait until it is logged.
void AnalyticsObserver::ReportExperiments()
{
    // Built anew each time, so experiments that are no longer assigned stop waiting.
    _activationEvents.clear();
    for (const AbExperimentAssignment& assignment :
         RemoteConfigManager::Instance().GetAbExperimentAssignments())
        if (assignment.ActivationEvent.empty() || _activated.contains(assignment.AbPropertyKey))
            SetUserProperty(assignment.AbPropertyKey, assignment.Variant);
        else
            _activationEvents[assignment.AbPropertyKey] = assignment.ActivationEvent;
}

void AnalyticsObserver::Activate(const std::string& eventName)
{
    // The set only grows here, so an unchanged size means that nothing new was activated. This
    // keeps the many unrelated events from writing to the storage.
    const size_t before = _activated.size();
    for (const auto& [experiment, event] : _activationEvents)
        if (event == eventName)
            _activated.insert(experiment);
    if (_activated.size() == before)
        return;
    AppProperty::Set(ActivatedKey, PipeSeparatedStringList{{_activated.begin(), _activated.end()}}.ToText());
    // Sets the variants just released. It has to stay outside the loop above, because it clears
    // the map that the loop walks through.
    ReportExperiments();
}

} // namespace sdk
