/*
 * Sends events, user properties, screens, ids and ad revenue to the publisher's agent and then to
 * the registered transmitters, and keeps an offline log. Two gates keep the order: Dispatch brings
 * an action to the main thread and behind the agent gate, and Transmit puts the transmitters'
 * share behind a second gate, where the log line follows it. Initialize opens the first gate
 * before it prepares the transmitters, and the second once consent is known and they are
 * initialized. Transmitters have to be registered before Initialize.
 */
#include "sdk/core/analytics/KivoAnalytics.h"

#include "engine/host/Log.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "sdk/core/analytics/AdRevenue.h"
#include "sdk/core/analytics/AnalyticsKivo.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/OfflineLog.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/AppProperty.h"
#include <algorithm>

namespace sdk
{

using engine::Format;
using engine::Task;

static constexpr auto Tag = "Analytics";
static constexpr auto OfflineLogName = "analytics";

static const PropertyKey AttributionIdKey = PropertyKey::General("appsflyer_id");
static const PropertyKey AppInstanceIdKey = PropertyKey::DeviceScopeGeneral("app_instance_id");

// Prepare cuts names out of stored keys by the length of the key for an empty name, so the name
// has to stay at the end of Key().
static PropertyKey UserPropertyKey(const std::string& name)
{
    return {name, "user_property", "user_property"};
}

// AnalyticsCapabilities::Value for a user property. Not stored if it goes to the default destinations.
static PropertyKey DestinationsKey(const std::string& name)
{
    return PropertyKey::General(name, "", "user_property_destinations");
}

// Writes and returns a log line: "20240531T183000 [PROPS] music=on"
static std::string WriteLine(std::string text)
{
    // Keeps each entry on one line, even if an exception text or a property value contains line
    // breaks.
    std::ranges::replace(text, '\n', ' ');
    text.insert(0,
                engine::Clock::FormatDate("%Y%m%dT%H%M%S ", engine::Clock::Local(engine::Clock::UnixMs())));
    OfflineLog::LogMessage(OfflineLogName, text);
    return text;
}

std::string TruncatedParameter(const std::string& text)
{
    int length = 0;
    for (size_t i = 0; i < text.size(); ++i)
    {
        const auto byte = static_cast<unsigned char>(text[i]);
        // Counts UTF-16 units while walking UTF-8 bytes: a byte of the form 10xxxxxx continues a
        // character and adds nothing, a lead byte adds 1, and one from 0xF0 up adds 2, because its
        // character needs a surrogate pair.
        if ((byte & 0xC0) != 0x80)
            length += byte >= 0xF0 ? 2 : 1;
        // Cuts before the lead byte that exceeds the limit, so no character is split. After 95
        // letters a four-byte emoji makes 97, and the 95 letters are returned; a text of exactly
        // 96 letters stays whole.
        if (length > 96)
            return text.substr(0, i);
    }
    return text;
}

std::string ValueOrUnknown(const std::string& text)
{
    return text.empty() ? "unknown" : text;
}

AnalyticsCapabilities AnalyticsConfig::ToAnalyticsCapabilities() const
{
    using enum AnalyticsCapabilities::Bit;
    // Names other than these three are ignored, repeated names change nothing, and an empty list
    // gives no destinations.
    int bits = 0;
    for (auto [name, bit] : {std::pair("firebase", Firebase), {"facebook", Facebook}, {"kivo", Kivo}})
        bits |= std::ranges::count(cap, name) ? bit : 0;
    return {bits};
}

KivoAnalytics::KivoAnalytics()
{
    OfflineLog::CreateLogger(OfflineLogName, 2'097'152, OfflineLog::DefaultFileCount,
                             OfflineLog::FormatterMode::RAW);
}

// ---------------------------------------------------------------- initialization

void KivoAnalytics::RegisterTransmitter(std::shared_ptr<AnalyticsTransmitter> transmitter)
{
    if (!transmitter)
        return;
    // From here on the phases may be running, so a transmitter added now could be initialized
    // without having been prepared, or get events without either.
    if (_hasStarted)
        Log::W("RegisterTransmitter ignored because prepare has started. type=" +
                   engine::DescribeObject(*transmitter),
               Tag);
    else
        _transmitters.push_back(std::move(transmitter));
}

void KivoAnalytics::UnregisterTransmitter(const std::shared_ptr<AnalyticsTransmitter>& transmitter)
{
    // May be called while a phase or a loop over the transmitters is running, since those work on
    // copies of the list. Such a loop can still call the removed transmitter.
    std::erase(_transmitters, transmitter);
}

// Restores the user properties and IDs that earlier runs have stored.
void KivoAnalytics::Prepare()
{
    RemoteConfigManager::Instance().ObserveConfigGetter().Connect(this, &KivoAnalytics::RefreshConfig);
    const size_t prefix = UserPropertyKey("").Key().size();
    for (const auto& [stored, value] : AppProperty::LoadValuesByTag("user_property"))
    {
        const std::string name = stored.substr(prefix);
        std::optional<AnalyticsCapabilities> destinations;
        // Present only if the property was set with explicit destinations. Otherwise nullopt is
        // passed on, and the property follows the current default destinations, not those of the
        // earlier run.
        if (const PropertyKey key = DestinationsKey(name); AppProperty::Has(key))
            destinations = {AppProperty::Get(key, 0)};
        // Not SetUserProperty, because the value and its destinations are already stored.
        TransmitProperty(name, value, value, destinations);
    }
    // Goes through the Apply methods so that the observable identification is filled again as
    // well. The check for empty avoids their warning on a first run.
    if (const std::string id = AppProperty::Get(AttributionIdKey, ""); !id.empty())
        ApplyAttributionId(id);
    if (const std::string id = AppProperty::Get(AppInstanceIdKey, ""); !id.empty())
        ApplyAppInstanceId(id);
}

void KivoAnalytics::RefreshConfig()
{
    const auto fetched = RemoteConfigManager::Instance().GetObject<AnalyticsConfig>("analytics_config");
    // Once the app has built a config, a fetched one no longer replaces it directly. Then _config
    // changes only through a build that succeeds.
    if (!_isConfigFromApp)
        _config = fetched;
    // The app edits a copy, which is moved into _config after BuildAnalyticsConfig has returned.
    // An exception halfway through therefore leaves no partly changed config.
    auto build = [this](AnalyticsConfig changed) {
        KivoSdk::UseDelegate(&IKivoSdkProtocol::AnalyticsDelegate, "BuildAnalyticsConfig failed",
                             [&](IAnalyticsDelegate& app) {
                                 app.BuildAnalyticsConfig(changed); // if it throws, the last config stays
                                 _config = std::move(changed);
                                 _isConfigFromApp = true;
                             });
    };
    build(fetched);
    if (!_isConfigFromApp) // there is no last one: an earlier run has cached the config that the app rejects
        build({});
    // The deployment and the config both have to allow the rules; either one can switch them off.
    if (KivoSdk::Deployment().EnabledKivoAnalyticsStrategy && _config.enabled_strategy)
        return;
    if (!_config.rules.ExplicitEvents.empty() || !_config.rules.PriorityRules.empty())
        Log::W("KivoAnalyticsStrategy: analytics strategy disabled!", Tag);
    // Has to come after the builds, because the app adds its rules there. Fields doesn't read
    // rules, so a fetched config brings none of its own.
    _config.rules = {};
}

void KivoAnalytics::SetConsent(const ConsentData& consent)
{
    // Calls the transmitters directly instead of through their gate, so that consent can reach
    // them before the queued events do. The publisher's agent isn't told.
    ForEachTransmitter("set consent", [&](auto& transmitter) { transmitter.SetConsent(consent); });
    std::string flags; // by ConsentType; empty outside the EEA
    for (const auto& [type, isGranted] : consent.Consents)
        flags += isGranted ? 'y' : 'n';
    Log::D("setConsents success! " + flags, Tag);
}

Task KivoAnalytics::RunPhase(std::string name, Task (AnalyticsTransmitter::*phase)())
{
    // Runs the transmitters one after another, each awaited before the next. The copy of the list
    // keeps the loop valid if one is unregistered during an await. One that throws stays
    // registered and still gets the next phase and the events.
    for (const auto& transmitter : Transmitters(_transmitters))
        try
        {
            co_await ((*transmitter).*phase)();
        }
        catch (const std::exception& error)
        {
            Log::W("Failed to " + name + " transmitter " + engine::DescribeObject(*transmitter), Tag, &error);
        }
}

// Exceptions of transmitters, and of the app's rules for events, are only logged.
static void Try(const std::string& what, const std::function<void()>& action)
{
    try
    {
        action();
    }
    catch (const std::exception& error)
    {
        Log::W("Failed to " + what, Tag, &error);
    }
}

void KivoAnalytics::Gate::Run(std::function<void()> action)
{
    if (_isOpen)
        Try("send to analytics", action);
    else
        _queue.push_back(std::move(action));
}

void KivoAnalytics::Gate::Open()
{
    // Takes the whole queue out before running it, since an action that calls Run appends to
    // _queue and would otherwise invalidate the loop.
    while (!_queue.empty()) // an action may add others
        for (const auto& action : std::exchange(_queue, {}))
            Try("send to analytics", action);
    // Set last, so that Run keeps queuing during the drain and new actions can't overtake waiting
    // ones. If A and B are queued and A adds C, the first round runs A and B, the second runs C,
    // and then the gate opens.
    _isOpen = true;
}

Task KivoAnalytics::Initialize()
{
    // A second call returns at once and doesn't wait for the first to finish. The flag also ends
    // the time for RegisterTransmitter.
    if (std::exchange(_hasStarted, true))
    {
        Log::I("Analytics already initialized.", Tag);
        co_return;
    }
    if (auto agent = PlatformServices::Find<IAnalyticsAgent>())
    {
        _agent = std::make_shared<AnalyticsKivo>(agent);
        // If this throws, _agent stays set and is still given the events.
        Try("initialize IAnalyticsAgent", [this] { _agent->Initialize(); });
    }
    // Opened even without an agent, because everything sent through Dispatch passes this gate. The
    // actions queued so far run now, and their share for the transmitters moves on to the second
    // gate.
    _agentGate.Open();
    co_await RunPhase("prepare", &AnalyticsTransmitter::Prepare);
    auto& consent = ConsentManager::Instance().ObservableConsent();
    // As long as there is no consent state, the transmitters' events and the log lines wait in the
    // queue, while the agent already gets its events.
    while (!consent.Get())
        co_await consent;
    // Connected before the initialize phase and kept afterwards, so that later changes of consent
    // are passed on too.
    consent.Connect(this, [this](const std::optional<ConsentData>& answers) {
        SetConsent(answers.value());
        if (const std::string id = PlatformUtils::AndroidAdvertiserId(); !id.empty())
            ApplyGpsAdId(id); // the player may have changed it together with the consent
    });
    co_await RunPhase("initialize", &AnalyticsTransmitter::Initialize);
    // Releases the queued events to the transmitters, each followed by its log line.
    _transmitterGate.Open();
}

// ---------------------------------------------------------------- events and properties

void KivoAnalytics::Dispatch(std::function<void()> send)
{
    // Brings all use of the gates to the main thread, which is why they need no lock. On that
    // thread, with the gate open, the action runs before Dispatch returns.
    if (engine::IsOnMainThread())
        _agentGate.Run(std::move(send));
    else
        engine::PostToMain([this, send = std::move(send)] { _agentGate.Run(send); });
}

// Calls `action` for the publisher's own analytics now, and for the transmitters as soon as they are ready.
void KivoAnalytics::Transmit(const std::string& what, std::function<void(AnalyticsTransmitter&)> action)
{
    // Callers run inside Dispatch, after the agent gate has opened, so _agent is already set here
    // if there is an agent.
    if (_agent)
        Try(what, [&] { action(*_agent); });
    // Captures copies, because the action may wait until long after the caller's arguments are
    // gone.
    _transmitterGate.Run([=, this] { ForEachTransmitter(what, action); });
}

void KivoAnalytics::ForEachTransmitter(const std::string& what,
                                       std::function<void(AnalyticsTransmitter&)> action)
{
    // Each call has its own Try, so a transmitter that throws doesn't keep the event from the next
    // one.
    for (const auto& transmitter : Transmitters(_transmitters))
        Try(what, [&] { action(*transmitter); });
}

void KivoAnalytics::LogEvent(std::string eventName, Parameters parameters, AppEventOptions options)
{
    Dispatch([this, name = std::move(eventName), given = std::move(parameters), how = std::move(options)] {
        Send(name, given, how);
    });
}

void KivoAnalytics::Send(const std::string& name, const Parameters& parameters, const AppEventOptions& given)
{
    // A rule applies only if the caller gave neither destinations nor convertors. Excluded alone
    // doesn't prevent it.
    const AppEventOptions* rule =
        given.Capabilities || !given.Convertors.empty() ? nullptr : _config.rules.GetRule(name);
    // A copy, because the rule lies inside _config, which RefreshConfig may replace while the
    // actions below wait at the gate.
    const AppEventOptions options = rule ? *rule : given;
    const KivoMap sent = parameters.WithoutNulls();
    // The exclusions come from the caller's options even when a rule supplies the rest. With the
    // defaults Firebase, Facebook and Kivo and Facebook excluded, Firebase and Kivo remain. Adjust
    // is removed even if it was asked for.
    const AnalyticsCapabilities destinations =
        options.Capabilities.value_or(Capabilities())
            .RemoveCapability(given.Excluded.Value | AnalyticsCapabilities::Adjust);
    // Shared by the queued actions: it starts with the intended destinations, and each transmitter
    // adds those it reports, such as AppsFlyer from KivoAttribution.
    auto sentTo = std::make_shared<AnalyticsCapabilities>(destinations);
    Transmit("transmit event " + name, [=](AnalyticsTransmitter& transmitter) {
        *sentTo = sentTo->Merge(transmitter.Transmit(name, sent, destinations, options));
    });
    // Queued at the same gate behind the transmitters' action, so *sentTo is complete when it is
    // read.
    _transmitterGate.Run([=, this] { Record(name, sent, *sentTo); });
    // Raised once the agent has been served; the transmitters may still be waiting at their gate.
    eventSent(name);
}

static std::string EventText(const std::string& name, const KivoMap& parameters, AnalyticsCapabilities sentTo)
{
    return "[EVENT] <" + sentTo.FlagStr() + "> " + name + " " + engine::ToJson(parameters);
}

void KivoAnalytics::Record(const std::string& name, const Parameters& parameters,
                           AnalyticsCapabilities sentTo)
{
    eventRecorded(WriteLine(EventText(name, parameters, sentTo)));
}

void KivoAnalytics::DeferredRecordEvent(const std::string& name, const Parameters& parameters,
                                        AnalyticsCapabilities sentTo)
{
    // Doesn't raise eventRecorded, unlike Record. An event that KivoAttribution sends late has its
    // own line from Send already, and this one adds the late destination.
    WriteLine(EventText(name, parameters, sentTo));
}

void KivoAnalytics::LogEventEx(std::string eventName, std::string itemCategory, std::string itemName,
                               std::optional<double> value, Parameters parameters)
{
    // Replaces an entry of the same name in the caller's parameters, and is set even if the
    // category is empty.
    parameters.Set("item_category", itemCategory);
    if (!itemName.empty())
        parameters.Set("item_name", itemName);
    // Tests for presence, so a value of 0 is still sent.
    if (value)
        parameters.Set("value", *value);
    LogEvent(std::move(eventName), std::move(parameters));
}

void KivoAnalytics::LogKivoEvent(std::string eventName, Parameters parameters)
{
    Dispatch([this, name = std::move(eventName), sent = parameters.WithoutNulls()] {
        const AnalyticsCapabilities onlyKivo{AnalyticsCapabilities::Kivo};
        if (_agent)
            Try("transmit event " + name, [&] { _agent->Transmit(name, sent, onlyKivo, {}); });
        // No transmitter gets this event, but its line waits at their gate so that it stays in
        // order with the lines of other events.
        _transmitterGate.Run([=, this] { Record(name, sent, onlyKivo); });
        eventSent(name);
    });
}

void KivoAnalytics::SetUserProperty(std::string key, std::string value,
                                    std::optional<AnalyticsCapabilities> overrideCapabilities)
{
    AppProperty::Set(UserPropertyKey(key), value);
    // Without an override, one stored by an earlier call has to go, or Prepare would use those old
    // destinations at the next start.
    if (overrideCapabilities)
        AppProperty::Set(DestinationsKey(key), overrideCapabilities->Value);
    else
        AppProperty::Remove(DestinationsKey(key));
    TransmitProperty(std::move(key), value, value, overrideCapabilities);
}

// Where user properties, ids and screens are sent.
static AnalyticsCapabilities WithoutFacebook(const std::optional<AnalyticsCapabilities>& given)
{
    return given.value_or(KivoAnalytics::Instance().Capabilities())
        .RemoveCapability(AnalyticsCapabilities::Facebook);
}

void KivoAnalytics::TransmitProperty(std::string key, std::string value, std::string loggedValue,
                                     std::optional<AnalyticsCapabilities> overrideCapabilities)
{
    Dispatch([=, this] {
        // The default destinations are read when this action runs, not when the property was set,
        // so a property set before Initialize follows the config in force when the agent gate
        // opens.
        Transmit("transmit property " + key,
                 [=, to = WithoutFacebook(overrideCapabilities)](AnalyticsTransmitter& transmitter) {
                     transmitter.TransmitProperty(key, value, to);
                 });
        _transmitterGate.Run([=] { WriteLine("[PROPS] " + key + "=" + loggedValue); });
    });
}

void KivoAnalytics::SetScreen(std::string screenName,
                              std::optional<AnalyticsCapabilities> overrideCapabilities)
{
    if (screenName.empty())
        return Log::W("ScreenName is empty", Tag);
    Dispatch([=, this] {
        Transmit("transmit screen " + screenName,
                 [=, to = WithoutFacebook(overrideCapabilities)](AnalyticsTransmitter& transmitter) {
                     transmitter.TransmitScreen(screenName, to);
                 });
        _transmitterGate.Run([=] { WriteLine("[SCREEN] " + screenName); });
    });
}

void KivoAnalytics::LogException(const std::exception& exception)
{
    // Masked before it reaches either the log or the signal. Neither waits for a gate, so
    // exceptions from before Initialize are reported at once.
    const std::string text = RedactSecrets(exception.what());
    WriteLine("[EXCEPTION] " + text);
    exceptionLogged(text);
}

// ---------------------------------------------------------------- ids

std::string ToText(const UserIdentification& ids)
{
    auto masked = [](const std::string& id) { return ToSecretString(id, 2); };
    return Format("appInstanceId: {0}, idfa: {1}, gpsAdId: {2}, idfv: {3}, attributionId: {4}",
                  masked(ids.AppInstanceId), masked(ids.Idfa), masked(ids.GpsAdId), masked(ids.Idfv),
                  masked(ids.AttributionId));
}

// Masks the id in the log file, which users may share.
void KivoAnalytics::ApplyId(const std::string& key, const std::string& id)
{
    TransmitProperty(key, id, ToSecretString(id, 2));
}

void KivoAnalytics::UpdateIdentification(std::string UserIdentification::* id, const std::string& value)
{
    // Changes one field in a copy and sets the whole, so observers get a complete set of ids.
    // Applying the same id again, for example after Prepare has restored it, changes nothing.
    UserIdentification next = _identification.Get();
    next.*id = value;
    if (_identification.SetIfDifferent(next))
        Log::I("updateUserIdentification: " + ToText(next), Tag);
}

// Unlike the attribution and app instance ids, this one is neither stored here nor part of
// UserIdentification; the same holds for the user id.
void KivoAnalytics::ApplyDeviceId(const std::string& id)
{
    if (id.empty())
        return Log::W("DeviceId is empty", Tag);
    ApplyId("device_id", id);
}

void KivoAnalytics::ApplyUserId(const std::string& id)
{
    if (id.empty())
        return Log::W("UserId is empty", Tag);
    ApplyId("user_id", id);
}

void KivoAnalytics::ApplyAttributionId(const std::string& id)
{
    if (id.empty())
        return Log::W("AppsFlyerId is empty", Tag);
    // Lets Prepare restore the id at the next start, before the service has answered.
    AppProperty::Set(AttributionIdKey, id);
    ApplyId("appsflyer_id", id);
    UpdateIdentification(&UserIdentification::AttributionId, id);
}

void KivoAnalytics::ApplyAppInstanceId(const std::string& id)
{
    if (id.empty())
        return Log::W("FirebaseId is empty", Tag);
    AppProperty::Set(AppInstanceIdKey, id);
    ApplyId("app_instance_id", id);
    UpdateIdentification(&UserIdentification::AppInstanceId, id);
}

// Not stored, because Initialize reads it from the platform again with the consent.
void KivoAnalytics::ApplyGpsAdId(const std::string& id)
{
    if (id.empty())
        return Log::W("GooglePlayService Ad ID is empty", Tag);
    ApplyId("gps_adid", id);
    UpdateIdentification(&UserIdentification::GpsAdId, id);
}

// Passes both gates like an event but writes no log line, so the token stays out of the log file.
void KivoAnalytics::TransmitPushTokenReceived(const std::string& token)
{
    Dispatch([=, this] {
        Transmit("transmit the push token",
                 [=](AnalyticsTransmitter& transmitter) { transmitter.OnPushTokenReceived(token); });
    });
}

void KivoAnalytics::TransmitPushMessageReceived(const KivoMap& message)
{
    Dispatch([=, this] {
        Transmit("transmit a push message",
                 [=](AnalyticsTransmitter& transmitter) { transmitter.OnPushMessageReceived(message); });
    });
}

// ---------------------------------------------------------------- revenue

void KivoAnalytics::TrackAdRevenue(const ImpressionData& impression)
{
    AdRevenue::LogAdImpression(impression);
    AdRevenue::LogAdPaid(impression);
    Dispatch([=, this] {
        // Starts empty, unlike in Send, so the line names just the destinations that reported the
        // revenue. If two transmitters return a parameter of the same name, the later one wins.
        auto all = std::make_shared<TrackRevenueResult>();
        Transmit("transmit ad revenue", [=](AnalyticsTransmitter& transmitter) {
            const TrackRevenueResult result = transmitter.TransmitAdRevenue(impression);
            all->Capabilities = all->Capabilities.Merge(result.Capabilities);
            for (const auto& [name, value] : result.Parameters)
                all->Parameters.Set(name, value);
        });
        // Runs after the transmitters' action at the same gate, when their results are complete.
        _transmitterGate.Run(
            [=, this] { DeferredRecordEvent("trackAdRevenue", all->Parameters, all->Capabilities); });
    });
}

} // namespace sdk
