/*
 * Passes selected events, ad revenue, consent and the push token from KivoAnalytics to the
 * attribution service. Prepare connects the listeners and sets up the service, and Initialize
 * starts it, with retries in the background if the first attempt fails. Until a start succeeds,
 * Dispatch queues the reports; OnStarted then sends them in order and begins to fetch the
 * attribution id. Deliver tells KivoAnalytics whether a report went out at once, and logs queued
 * ones later. Without a service, nothing is sent and both phases finish at once.
 */
#include "sdk/core/analytics/KivoAttribution.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/analytics/ImpressionData.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/values/Retry.h"
#include <algorithm>

namespace sdk
{

using engine::Format;
using engine::Task;

static constexpr auto Tag = "Appsflyer";

// ---------------------------------------------------------------- install attribution

std::string AttributionConversionData::ValueOf(const std::string& name) const
{
    KivoMap data;
    engine::FromJson(RawConversionData, data);
    return data[name].ToText();
}

bool AttributionConversionData::IsOrganicInstall() const
{
    const std::string status = ValueOf("af_status");
    // An empty status counts as organic. The comparison is exact, so "Non-organic" gives false.
    return status.empty() || status == "Organic";
}
std::string AttributionConversionData::GetMediaSource() const
{
    return ValueOf("media_source");
}
std::string AttributionConversionData::GetCampaign() const
{
    return ValueOf("campaign");
}
std::string AttributionConversionData::GetInstallTime() const
{
    return ValueOf("install_time");
}

// Stores the first conversion data received; data from an earlier run is kept.
void KivoAttribution::ObserveConversionData()
{
    static const PropertyKey Key = PropertyKey::General("appsflyer_conversion_data", "appsflyer");
    if (AppProperty::Has(Key))
        return Log::I("Appsflyer Conversion Data already exists: " + AppProperty::Get(Key, ""), Tag);
    _service->ConversionData.Connect(this, [](const AttributionConversionData& data) {
        // Empty data isn't stored, because its mere presence would make the next run skip the real
        // data.
        if (data.RawConversionData.empty())
            return;
        auto given = [](const std::string& text) { return text.empty() ? "N/A" : text; };
        Log::I("Conversion Data Summary:", Tag);
        Log::I(Format("  - Organic: {0}", data.IsOrganicInstall()), Tag);
        Log::I("  - Media Source: " + given(data.GetMediaSource()), Tag);
        Log::I("  - Campaign: " + given(data.GetCampaign()), Tag);
        Log::I("  - Install Time: " + given(data.GetInstallTime()), Tag);
        // Keeps the raw JSON, not the summary. From the next run on, the check above finds it and
        // no handler is connected.
        AppProperty::Set(Key, data.RawConversionData);
    });
}

// ---------------------------------------------------------------- initialization

KivoAttribution::KivoAttribution(AttributionConfig config)
    : _config(std::move(config)), _service(PlatformServices::Find<IAttributionSdk>())
{
}

Task KivoAttribution::Prepare()
{
    // Start of the duration that OnStarted reports.
    _preparedAt = engine::Clock::UnixMs();
    if (!_service)
        return Log::I("There is no IAttributionSdk", Tag), Task();
    // The listeners are connected before Init, so that a callback during it isn't missed.
    _service->ConversionDataFailed.Connect(
        this, [](const std::string& error) { Log::W("Conversion data failed: " + error, Tag); });
    _service->AppOpenAttribution.Connect(this, [](const KivoMap& link) {
        if (link.Count())
            Log::I("App open attribution received: " + RedactSecrets(engine::ToJson(link)), Tag);
    });
    const std::string deviceId = AppProperty::Get(PropertyKey::DeviceScopeGeneral("device_id"), "");
    // On a first run AppInstanceId may still be empty, since KivoAnalytics::Prepare can restore
    // only an id that was stored before.
    const UserIdentification& ids = KivoAnalytics::Instance().ObservableUserIdentification().Get();
    _service->SetDebugMode(_config.DebugMode);
    _service->Init(_config.DevKey, _config.AppId, deviceId);
    _service->SetAdditionalData({{"device_id", deviceId}, {"user_pseudo_id", ids.AppInstanceId}});
    return {};
}

// Retries in the background, so that the start of analytics doesn't wait for it.
Task KivoAttribution::Initialize()
{
    if (_service && !TryStart())
        RetryStart();
    return {};
}

Task KivoAttribution::RetryStart()
{
    // Begins at 1 because the attempt in Initialize has already failed. TryStart sets _hasStarted
    // on success, which ends the loop.
    for (int failures = 1; !_hasStarted; ++failures)
    {
        co_await engine::RealSeconds(RetryDelay(failures, 2, 600));
        TryStart();
    }
}

bool KivoAttribution::TryStart()
{
    try
    {
        _service->Start();
        OnStarted();
    }
    catch (const std::exception& error)
    {
        Log::W("Failed to initialize AppsFlyer", Tag, &error);
    }
    // Returns the flag, not the outcome of the try block. If Start succeeds and a later step of
    // OnStarted throws, the flag is already set, so the service isn't started a second time.
    return _hasStarted;
}

static std::string AttributionId()
{
    return PlatformServices::Query(&IAttributionSdk::AttributionId).value_or("");
}

void KivoAttribution::OnStarted()
{
    // Has to come before the queue is sent, or Dispatch would put each report back into it.
    _hasStarted = true;
    // The duration runs from Prepare and so includes the wait for consent and the retries. If
    // Prepare ran at 1000 ms and the start succeeds at 3500 ms, it is 2500.
    KivoAnalytics::Instance().LogKivoEvent("af_sdk_start",
                                           {{"latency", KivoSdk::ElapsedSinceSdkInitInMillis()},
                                            {"duration", engine::Clock::UnixMs() - _preparedAt}});
    // Not awaited, so the queued reports don't wait for the id.
    FetchAttributionId();
    for (const auto& send : std::exchange(_queue, {}))
        Dispatch(send);
    ObserveConversionData();
    Log::D("AppsFlyer Initialized: " + ToSecretString(AttributionId(), 3), Tag);
}

// Retries until the service has assigned an id.
Task KivoAttribution::FetchAttributionId()
{
    KivoAnalytics& analytics = KivoAnalytics::Instance();
    std::string id = AttributionId();
    for (int failures = 1; id.empty(); ++failures)
    {
        Log::W("Failed to get AppsFlyerId, retrying...", Tag);
        // Sets the placeholder once at most, since the id is no longer empty afterwards. An id
        // restored from an earlier run isn't overwritten by it.
        if (analytics.ObservableUserIdentification().Get().AttributionId.empty())
            analytics.ApplyAttributionId("unknown");
        co_await engine::RealSeconds(RetryDelay(failures, 3, 60));
        id = AttributionId();
    }
    Log::I("AppsFlyer Id: " + ToSecretString(id, 2), Tag);
    // Replaces the placeholder, if there is one, in the storage, in the identification and at the
    // analytics destinations.
    analytics.ApplyAttributionId(id);
}

// Sends now, or queues until the service has started. Exceptions are logged, so that one failed report
// doesn't stop the others.
bool KivoAttribution::Dispatch(std::function<void()> send)
{
    // False means either queued or failed. A report that throws is dropped after the log entry and
    // isn't queued again.
    if (!_hasStarted)
        return _queue.push_back(std::move(send)), false;
    try
    {
        send();
        return true;
    }
    catch (const std::exception& error)
    {
        Log::W("Failed to transmit to AppsFlyer", Tag, &error);
    }
    return false;
}

// ---------------------------------------------------------------- events

KivoMap KivoAttribution::ValueToAfRevenue(const KivoMap& parameters)
{
    // Renames just the first name found, and "value" comes before "revenue": {"value": 2,
    // "revenue": 3} becomes {"af_revenue": 2, "revenue": 3}. The search runs on the original map,
    // so the pointer stays valid when the entry is removed from the copy.
    KivoMap changed = parameters;
    for (const char* name : {"value", "revenue"})
        if (const KivoValue* revenue = parameters.Find(name))
        {
            changed.Remove(name);
            changed.Set("af_revenue", *revenue);
            break;
        }
    return changed;
}

AnalyticsCapabilities KivoAttribution::Transmit(const std::string& name, const KivoMap& parameters,
                                                AnalyticsCapabilities capabilities,
                                                const AppEventOptions& options)
{
    const EventRule* rule = _config.Strategy.GetRule(name);
    if (!_service)
        return {};
    // An event needs a rule in the strategy and Kivo among its destinations. The AppsFlyer bit
    // isn't checked here.
    if (!rule || !capabilities.HasCapability(AnalyticsCapabilities::Kivo))
        return Log::D("Event is not allowed to be transmitted " + name, Tag), AnalyticsCapabilities();
    // A convertor given with the event for AppsFlyer takes precedence over the one in the rule.
    // With neither, the parameters go out unchanged.
    KivoMap converted = parameters;
    if (options.Convertors.contains(AnalyticsCapabilities::AppsFlyer))
        converted = options.ParametersFor(AnalyticsCapabilities::AppsFlyer, parameters);
    else if (rule->ParamsConvertor)
        converted = rule->ParamsConvertor(parameters);
    std::map<std::string, std::string> texts;
    for (const auto& [key, value] : converted)
        texts[key] = value.ToText();

    auto send = [=, this] {
        _service->SendEvent(name, texts);
        Log::I("Appsflyer SendEvent Success: " + name + " " + engine::ToJson(texts), Tag);
    };
    // Hands over the original parameters, so the line for a late event shows them as they were
    // logged, not as converted for the service.
    return Deliver(send, name, parameters);
}

// Returns this destination if the event was sent at once. Queued events are written to the log when sent.
AnalyticsCapabilities KivoAttribution::Deliver(std::function<void()> send, const std::string& name,
                                               const KivoMap& parameters)
{
    const AnalyticsCapabilities self{AnalyticsCapabilities::AppsFlyer};
    // Read now, because _hasStarted is already true by the time a queued report runs. If send
    // throws, the late log line is skipped.
    const bool isQueued = !_hasStarted;
    const bool isSent = Dispatch([=] {
        send();
        if (isQueued)
            KivoAnalytics::Instance().DeferredRecordEvent(name, parameters, self);
    });
    // Empty for a queued report, so the caller's log line doesn't claim this destination yet.
    return isSent ? self : AnalyticsCapabilities();
}

static MediationNetwork NetworkOf(const std::string& name)
{
    // Ignores case, so the default platform "MAX" of ImpressionData matches "max". Other names,
    // including an empty one, become Custom.
    const std::string platform = engine::ToLowerAscii(name);
    return platform == "max"     ? MediationNetwork::ApplovinMax
           : platform == "admob" ? MediationNetwork::GoogleAdMob
           : platform == "ulp"   ? MediationNetwork::IronSource
                                 : MediationNetwork::Custom;
}

TrackRevenueResult KivoAttribution::TransmitAdRevenue(const ImpressionData& impression)
{
    if (!_service)
        return {};
    const KivoMap revenue{{"ad_network", impression.NetworkName},
                          {"ad_currency", impression.Currency},
                          {"ad_revenue", impression.PublisherRevenue},
                          {"ad_platform", impression.Platform},
                          {"country", ValueOrUnknown(impression.Country)},
                          {"ad_unit", ValueOrUnknown(impression.UnitId)},
                          {"ad_type", ValueOrUnknown(impression.UnitFormat)},
                          {"placement", ValueOrUnknown(impression.NetworkPlacementId)}};
    auto send = [=, this] { _service->LogAdRevenue(NetworkOf(impression.Platform), revenue); };
    // Returns the parameters even if the report was queued. TrackAdRevenue then logs them without
    // this destination, and Deliver adds a second line once the report is sent.
    return {Deliver(send, "trackAdRevenue", revenue), revenue};
}

// ---------------------------------------------------------------- consent and push token

void KivoAttribution::SetConsent(const ConsentData& consent)
{
    if (!_service)
        return;
    Log::I(Format("Appsflyer SetConsent {0}", consent.IsEea), Tag);
    // Outside the EEA both answers stay true, whatever the consent data contains.
    AttributionConsent answers{consent.IsEea, true, true};
    if (consent.IsEea)
    {
        // Keeps a missing answer apart from a refusal: nullopt for the first, false for the
        // second.
        auto answerTo = [&](ConsentType type) {
            auto found = consent.Consents.find(type);
            return found == consent.Consents.end() ? std::nullopt : std::optional(found->second);
        };
        answers.DataUsage = answerTo(ConsentType::AdUserData);
        answers.AdsPersonalization = answerTo(ConsentType::AdPersonalization);
        // Fills in only a missing answer on data usage; a refusal stays. In the EEA, with no
        // answer on data usage and personalization refused, the result is true and false.
        if (!answers.DataUsage && KivoAnalytics::Instance().Config().af_force_data_usage)
            answers.DataUsage = true;
    }
    // Called directly, because Dispatch would hold the consent back until after the start.
    _service->SetConsentData(answers);
    auto text = [](std::optional<bool> answer) { return answer ? engine::ToText(*answer) : ""; };
    Log::D(
        Format(
            "SetAppsflyer complete! GDPR:{0} hasConsentForDataUsage:{1} hasConsentForAdsPersonalization:{2}",
            answers.IsUserSubjectToGdpr, text(answers.DataUsage), text(answers.AdsPersonalization)),
        Tag);
}

void KivoAttribution::OnPushTokenReceived(const std::string& token)
{
    if (!_service || token.empty())
        return;
    Log::I("FCM Token Received: " + ToSecretString(token, 2), Tag);
    // A token that arrives before the start waits in the queue like the other reports.
    Dispatch([=, this] { _service->UpdateServerUninstallToken(token); });
}

} // namespace sdk
