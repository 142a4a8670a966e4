/*
 * Asks the platform's agents for the user's GDPR consent and age signals, and publishes the
 * answers to observers. DispatchRequestConsents waits for a network and calls RequestConsents,
 * which joins a running request or starts RequestIfDue; that applies the weekly limit before
 * RequestGdpr asks the agent. RequestGdpr ends in RefreshConsents, which turns the stored purposes
 * into an answer for each ConsentType. The rules for this come from RemoteConfigManager at each
 * refresh, so newly fetched rules apply from the next refresh on.
 */
#include "sdk/core/consent/ConsentManager.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/values/KivoValue.h"
#include <algorithm>

namespace sdk
{

using engine::Format;
using engine::Future;

static const PropertyKey ShownKey = PropertyKey::General("latest_shown_consents");
static const PropertyKey ShownTimeKey = PropertyKey::General("latest_shown_consents_time"); // Unix ms
static const PropertyKey TestDeviceKey = PropertyKey::General("consents_test_device_id");
static const PropertyKey GeographyKey = PropertyKey::General("consents_debug_geography");

UMPConsentStatus ParseConsentStatus(const std::string& response)
{
    // The parse result isn't checked, because a message without the action and data fails the test
    // below.
    KivoMap message;
    engine::FromJson(response, message);
    const KivoValue& data = message["data"];
    // The number is cast to the enum, so 3 becomes Obtained. A status that isn't a number becomes
    // 0, Unknown.
    if (message["action"] == "gdpr" && data.If<KivoMap>())
        return UMPConsentStatus(engine::ParseNumber<int>(data["status"].ToText()).value_or(0));
    Log::E("[KivoConsent] Parse callback Error", "Consent");
    return UMPConsentStatus::NotAvailable;
}

static std::string PurposesValue()
{
    // Without an agent the result is empty, the same as for a user who was never asked.
    return PlatformServices::Query(&IConsentAgent::GetPurposesValue).value_or("");
}

// ---------------------------------------------------------------- consent requests

// Calls during a running request share its result.
Future<UMPConsentStatus> ConsentManager::RequestConsents()
{
    // A finished request is replaced, while a running one is returned to every caller, so two
    // forms can't be requested through here at once.
    if (!_consentRequest || !_consentRequest->Running())
        _consentRequest = RequestIfDue();
    return *_consentRequest;
}

Future<UMPConsentStatus> ConsentManager::RequestIfDue()
{
    co_await engine::NextFrame(); // so that an observer that calls RequestConsents finds this one running
    constexpr long long Week = 604'800'000; // ms
    const long long now = engine::Clock::UnixMs();
    // Without a stored time this is 0, which is more than a week ago, so the first call makes a
    // request.
    const long long last = AppProperty::Get(ShownTimeKey, 0LL);
    if (now >= last && now - last <= Week) // now < last: the clock was set back, request again
        co_return UMPConsentStatus::Unknown;
    Log::I("[SDK] --- Start RequestGdpr ---");
    const UMPConsentStatus status =
        co_await RequestGdpr(AppProperty::Get(GeographyKey, 1), AppProperty::Get(TestDeviceKey, ""));
    Log::I(Format("[SDK] --- Consent Status result:{0} ---", status));
    // NotAvailable stores nothing, so the next call tries again instead of waiting a week.
    if (status != UMPConsentStatus::NotAvailable)
    {
        Log::I("[SDK] --- SetShownConsents ---");
        AppProperty::Set(ShownKey, PurposesValue());
        Log::I("[SDK] --- SetLatestShownConsentsTime ---");
        // This time was taken before the form was requested, so the week counts from the start of
        // the request.
        AppProperty::Set(ShownTimeKey, now);
    }
    Log::I(Format("[SDK] --- UMPConsentStatus: {0} ---", status));
    co_return status;
}

engine::Task ConsentManager::DispatchRequestConsents()
{
    constexpr double TimeoutSeconds = 10;
    NetworkUtils& networks = NetworkUtils::Instance();
    auto isOffline = [&] { return networks.CurrentConnectivityStatus() == NetworkConnection::None; };
    // Fixed before the loop, so that changes which still leave the device offline don't prolong
    // the wait. After 4 s, the next round waits for at most 6 s.
    const double end = engine::Clock::Real() + TimeoutSeconds;
    while (isOffline() && engine::Clock::Real() < end)
    {
        const int change = co_await engine::Any(engine::Task(networks.ObservableConnectivityTrack()),
                                                engine::RealSeconds(float(end - engine::Clock::Real())));
        const ConnectivityTrack& track = networks.ObservableConnectivityTrack().Get();
        if (change == 0)
            Log::I(Format("ProcessConnectivityTrackChanged {0} => {1}", track.LastPrimaryNetwork(),
                          track.PrimaryNetwork()),
                   "KivoSdk");
    }
    if (isOffline())
        co_await networks.RefreshConnectivityStatus(); // the network may be back since the last poll
    // Nothing has been stored yet, so giving up here doesn't start the weekly limit.
    if (isOffline())
        co_return;
    const std::string logPrefix = KivoSdk::Deployment().EnabledCustomConsents ? "[ConsentsManager]" : "[SDK]";
    Log::I(logPrefix + " --- start consent ---");
    const UMPConsentStatus status = co_await RequestConsents();
    Log::I(Format("{0} --- consent status: {1}", logPrefix, status));
    if (!KivoSdk::Deployment().EnabledCustomConsents)
        co_await RequestAgeSignals();
}

// Neither checks nor updates the weekly limit, which belongs to RequestIfDue. The id is taken by
// value because the coroutine may outlive the caller's string.
Future<UMPConsentStatus> ConsentManager::RequestGdpr(int debugGeography, std::string testDeviceId)
{
    Log::D(Format("RequestGdpr! debugGeography:{0} testDeviceId:{1}", debugGeography,
                  ToSecretString(testDeviceId, 2)),
           "Ads");
    // Stays the result if there is no agent or the agent throws.
    UMPConsentStatus status = UMPConsentStatus::NotAvailable;
    try
    {
        if (auto agent = PlatformServices::Find<IConsentAgent>())
            status = co_await agent->RequestGdpr(debugGeography, testDeviceId);
    }
    catch (const std::exception& error)
    {
        Log::E("[KivoConsent] Parse callback Error", "Consent", &error);
    }
    // Runs after a failure too, so observers get whatever answer is stored on the device.
    RefreshConsents();
    Log::D(Format("RequestGdpr result:{0} consentResult:{1}", status, PurposesValue()), "Ads");
    co_return status;
}

// ---------------------------------------------------------------- age signals

Future<AgeSignalsResult> ConsentManager::RequestAgeSignals()
{
    AgeSignalsResult result{.ErrorCode = "unsupported_platform"};
    try
    {
        if (auto agent = PlatformServices::Find<IAgeSignalsAgent>())
            result = co_await agent->RequestAgeSignals();
    }
    catch (const std::exception& error)
    {
        Log::E("RequestAgeSignals exception", "Consent", &error);
        // Replaces the whole result, so the status is "unsupported" again and the ages are empty.
        result = {.ErrorCode = "request_failed", .ErrorMessage = error.what()};
    }
    auto toText = [](std::optional<int> age) { return age ? engine::ToText(*age) : ""; };
    // For the install id and the approval date, only their presence is logged, not their values.
    Log::I(Format("Age signals result status:{0} lower:{1} upper:{2} installIdPresent:{3} "
                  "approvalDatePresent:{4} error:{5} message:{6}",
                  result.UserStatus, toText(result.AgeLower), toText(result.AgeUpper),
                  !result.InstallId.empty(), !result.MostRecentApprovalDate.empty(), result.ErrorCode,
                  result.ErrorMessage),
           "Consent");
    // Failures are published as well, so observers can tell a failed request from one that hasn't
    // finished.
    _ageSignals.Set(result);
    co_return result;
}

// ---------------------------------------------------------------- consent answers

namespace
{
// The consent settings in remote config "analytics_config".
struct ConsentRules
{
    // A list shorter than ConsentType leaves the remaining types to the default masks. A mask of 0
    // requires nothing, so its type is granted whenever the rules apply.
    std::vector<int> google_dma;          // by ConsentType: bit mask of the required purposes
    std::vector<std::string> dma_country; // where the rules apply; empty: everywhere

    void Fields(auto& field) { field("google_dma", google_dma), field("dma_country", dma_country); }
};
} // namespace

static int ParsePurposes(const std::string& text)
{
    int purposes = 0;
    // The first character becomes bit 0, so "1011" gives 1 + 4 + 8 = 13. The limit of 30 keeps the
    // shift within an int.
    for (size_t i = 0; i < std::min(text.size(), size_t(30)); ++i)
        purposes |= int(text[i] == '1') << i;
    return purposes;
}

static ConsentData ParseConsents(const std::string& purposes)
{
    const auto rules = RemoteConfigManager::Instance().GetObject<ConsentRules>("analytics_config");
    const bool isText = !purposes.empty() && purposes.find_first_not_of("01") == purposes.npos;
    if (!purposes.empty() && !isText)
        Log::W("invalid consents ", "Consent");
    const bool isElsewhere =
        !rules.dma_country.empty() && !std::ranges::count(rules.dma_country, RegionUtils::CountryCode());
    if (isText && isElsewhere)
        Log::D("invalid country ", "Consent");
    // Without a valid answer, or in a country that isn't listed, IsEea stays false and Consents
    // empty, instead of each type being denied.
    if (!isText || isElsewhere)
        return {};

    // Default purposes by ConsentType. Bit 0: storage on the device, 2: ad profile, 3: personalized ads,
    // 6: ad measurement, 7: content measurement.
    static constexpr int Needed[]{1 << 0, 1 << 0 | 1 << 7, 1 << 0 | 1 << 6, 1 << 2 | 1 << 3};
    ConsentData data{.IsEea = true};
    // The loop runs over Needed, whose order has to match ConsentType. A new type needs an entry
    // there to get an answer.
    for (size_t type = 0; type < std::size(Needed); ++type)
    {
        const int needed = type < rules.google_dma.size() ? rules.google_dma[type] : Needed[type];
        // All required bits must be set. With the default masks, "1011" (13) grants AdStorage (1)
        // and AdPersonalization (12), but not AnalyticsStorage (129) or AdUserData (65).
        data.Consents[ConsentType(type)] = (ParsePurposes(purposes) & needed) == needed;
    }
    return data;
}

void ConsentManager::RefreshConsents()
{
    const std::string purposes = PurposesValue();
    Log::I("refreshConsents: '" + purposes + "'", "Consent");
    _consent.Set(ParseConsents(purposes));
}

} // namespace sdk
