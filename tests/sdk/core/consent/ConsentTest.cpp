/*
 * Checks the consent, age, privacy and notification managers against fake agents that record what
 * they are asked and answer after a delay or as the test decides. The fixture's RequestConsents
 * starts a request and lets 1.1 s pass, a little more than the form takes. Outcomes are read from
 * futures, observables, the fakes or the log. Services and AppEnv are set before the call that
 * depends on them. The device is shared between tests, so those that change its language set it
 * back to en.
 */
#include "SdkPlayer.h"
#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/consent/PrivacyManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include <gtest/gtest.h>
#include <map>

namespace sdk
{
namespace
{

struct ConsentForm : IConsentAgent, engine::Service
{
    int requests = 0;
    UMPConsentStatus answer = UMPConsentStatus::Obtained;
    std::string purposes;

    engine::Future<UMPConsentStatus> RequestGdpr(int, std::string) override
    {
        // Counted before the wait, so a test sees the request at once, as after RequestGdpr.
        ++requests;
        co_await engine::Seconds(1);
        // Unknown makes the form fail: the caller gets an exception instead of a status.
        if (answer == UMPConsentStatus::Unknown)
            throw std::runtime_error("no form");
        co_return answer;
    }
    std::string GetPurposesValue() override { return purposes; }
    void ResetGdpr() override { purposes.clear(); }
};

struct ConsentTest : testing::Test
{
    SdkPlayer player;
    std::shared_ptr<ConsentForm> form = std::make_shared<ConsentForm>();

    ConsentTest() { PlatformServices::Register<IConsentAgent>(form); }

    std::optional<UMPConsentStatus> RequestConsents()
    {
        auto status = ConsentManager::Instance().RequestConsents();
        player.Wait(1.1f);
        return status.Result();
    }
    static std::optional<ConsentData> CurrentConsent()
    {
        return ConsentManager::Instance().ObservableConsent().Get();
    }
};

TEST_F(ConsentTest, RequestsConsentAtMostOnceAWeek)
{
    form->answer = UMPConsentStatus::Unknown; // a form that can't be shown doesn't count
    EXPECT_EQ(RequestConsents(), UMPConsentStatus::NotAvailable);
    EXPECT_EQ(player.Errors().size(), 1);
    form->answer = UMPConsentStatus::Obtained;
    EXPECT_EQ(RequestConsents(), UMPConsentStatus::Obtained);
    // Unknown means here that the form was not asked, since the last answer is less than a week
    // old; requests stays at 2.
    EXPECT_EQ(RequestConsents(), UMPConsentStatus::Unknown);
    EXPECT_EQ(form->requests, 2);
    ConsentManager::Instance().RequestGdpr(); // a button in the app's settings
    EXPECT_EQ(form->requests, 3);
    player.Wait(1.1f);
    // The days add up: after 6 it is too early, and one more makes 7, so the form is asked again.
    // With the clock set back, that last request lies in the future, which must not block the
    // form.
    for (auto [days, status] : {std::pair(6, UMPConsentStatus::Unknown),
                                {1, UMPConsentStatus::Obtained},
                                {-1, UMPConsentStatus::Obtained}}) // the clock was set back
    {
        engine::Clock::SetUnixMs(engine::Clock::UnixMs() + days * 86'400'000LL);
        EXPECT_EQ(RequestConsents(), status) << days << " days later";
    }
}

TEST_F(ConsentTest, WaitsTenSecondsForANetwork)
{
    auto network = std::make_shared<FakeConnectivityMonitor>();
    PlatformServices::Register<INetworkConnectivityMonitor>(network);
    auto setNetworks = [&](NetworkConnections networks) {
        network->networks = std::move(networks);
        NetworkUtils::Instance().RefreshConnectivityStatus();
        player.Wait(0.1f);
    };
    // A network after 11 s comes too late and the request is dropped; after 9 s it still counts.
    // Bluetooth is enough as a network.
    for (auto [seconds, requests] : {std::pair(11, 0), {9, 1}})
    {
        setNetworks({});
        ConsentManager::Instance().DispatchRequestConsents();
        player.Wait(float(seconds));
        setNetworks({NetworkConnection::Bluetooth});
        EXPECT_EQ(form->requests, requests) << seconds;
    }
}

struct AgeSignals : IAgeSignalsAgent, engine::Service
{
    // Completed or failed by the test before the manager asks, so published() sees the outcome
    // without a wait.
    engine::Future<AgeSignalsResult> answer;
    engine::Future<AgeSignalsResult> RequestAgeSignals() override { return answer; }
};

TEST_F(ConsentTest, PublishesAgeSignalsAfterTheConsent)
{
    PlatformServices::Register<INetworkConnectivityMonitor>(std::make_shared<FakeConnectivityMonitor>());
    ConsentManager& manager = ConsentManager::Instance();
    auto published = [&] {
        // none marks that nothing was published yet. Without an error code the text ends in a
        // space.
        const AgeSignalsResult signals =
            manager.ObservableAgeSignals().Get().value_or(AgeSignalsResult{.UserStatus = "none"});
        return signals.UserStatus + " " + signals.ErrorCode;
    };
    NetworkUtils::Instance().RefreshConnectivityStatus();
    player.Wait(0.5f);
    manager.DispatchRequestConsents();
    player.Wait(0.5f);
    EXPECT_EQ(published(), "none ") << "the form is still open";
    player.Wait(1);
    // Before the test registers an agent there is still a result to publish, with the reason in
    // ErrorCode.
    EXPECT_EQ(published(), "unsupported unsupported_platform");

    auto agent = std::make_shared<AgeSignals>();
    PlatformServices::Register<IAgeSignalsAgent>(agent);
    agent->answer({.UserStatus = "supervised", .AgeLower = 13, .AgeUpper = 15, .InstallId = "install-7"});
    manager.RequestAgeSignals();
    EXPECT_EQ(published(), "supervised ");
    std::string log;
    for (const LogRecord& record : Log::DumpRecords())
        log += record.message + "\n";
    // The log may tell that there is an install id, but not the id itself.
    EXPECT_NE(log.find("status:supervised lower:13 upper:15 installIdPresent:True"), log.npos) << log;
    EXPECT_EQ(log.find("install-7"), log.npos) << log;

    // The old future is already completed, so the failure needs a new one.
    agent->answer = {};
    agent->answer.Fail(std::make_exception_ptr(std::runtime_error("no answer")));
    manager.RequestAgeSignals();
    EXPECT_EQ(published(), "unsupported request_failed");
    EXPECT_EQ(player.Errors().size(), 1u);
}

TEST_F(ConsentTest, AppThatAsksForConsentItselfAlsoAsksForTheAge)
{
    AppEnv env;
    env.AppSpec.Deployment.EnabledCustomConsents = true;
    KivoSdk::SetAppEnv(env);
    PlatformServices::Register<INetworkConnectivityMonitor>(std::make_shared<FakeConnectivityMonitor>());
    NetworkUtils::Instance().RefreshConnectivityStatus();
    player.Wait(0.1f);
    ConsentManager::Instance().DispatchRequestConsents();
    player.Wait(2);
    EXPECT_EQ(form->requests, 1);
    // With EnabledCustomConsents the form is still asked, but no age signals follow, not even the
    // unsupported result that is published without an agent otherwise.
    EXPECT_FALSE(ConsentManager::Instance().ObservableAgeSignals().Get());
}

TEST_F(ConsentTest, ObserverMayRequestConsents)
{
    PlatformServices::Register<IConsentAgent>(nullptr); // answers at once
    int calls = 0;
    engine::Service observer;
    // The observer asks again from inside the notification, and the answer comes at once, so this
    // would recurse without end if each request notified again. It must stop at two calls.
    ConsentManager::Instance().ObservableConsent().Connect(&observer, [&] {
        ++calls;
        ConsentManager::Instance().RequestConsents();
    });
    EXPECT_EQ(RequestConsents(), UMPConsentStatus::NotAvailable);
    EXPECT_EQ(calls, 2);
}

TEST_F(ConsentTest, ConsentsFollowFromThePurposes)
{
    EXPECT_EQ(CurrentConsent(), std::nullopt);
    // Gives one y or n per consent type, in the order of Consents, after eea if IsEea is set.
    // 1000000 grants purpose 1 alone and gives "eea ynnn".
    auto consents = [&](const std::string& purposes) {
        form->purposes = purposes;
        ConsentManager::Instance().RefreshConsents();
        const ConsentData known = CurrentConsent().value();
        std::string answers = known.IsEea ? "eea " : "";
        for (const auto& [type, isGranted] : known.Consents)
            answers += isGranted ? 'y' : 'n';
        return answers;
    };
    // An empty value and one that isn't made of digits count as no answer: IsEea is false and
    // there are no consents.
    EXPECT_EQ(consents(""), "");
    EXPECT_EQ(consents("yes"), "");
    EXPECT_EQ(consents("1111111111"), "eea yyyy");
    EXPECT_EQ(consents("1000000"), "eea ynnn");
    EXPECT_EQ(consents("0011"), "eea nnny");

    // The config ties a consent to purpose 2 and lists DE. 0100000 grants purpose 2 alone, which
    // gives the first y for de-DE; for en-US the country isn't listed and no consents result.
    RemoteConfigManager::Instance().RegisterRuntimeDefaultValue(
        "analytics_config", R"({"google_dma": [2], "dma_country": ["DE"]})");
    engine::ThisDevice().language = "de-DE";
    EXPECT_EQ(consents("0100000"), "eea ynnn");
    engine::ThisDevice().language = "en-US";
    EXPECT_EQ(consents("0100000"), "");
    engine::ThisDevice().language = "en";
}

struct Privacy : IPrivacy, engine::Service
{
    std::string told;
    void SetHasUserConsent(bool has) override { told += has ? "yes " : "no "; }
};

TEST(PrivacyTest, PolicyIsAcceptedAutomaticallyOnlyOutsideTheEea)
{
    // told collects the calls in order: for de-DE nothing until the refusal, for en-US a yes
    // during startup. The refusal is passed on as no in both rounds.
    for (auto [language, told] : {std::pair("de-DE", ""), {"en-US", "yes "}})
    {
        SdkPlayer player;
        auto privacy = std::make_shared<Privacy>();
        PlatformServices::Register<IPrivacy>(privacy);
        engine::ThisDevice().language = language;
        AppEnv env;
        env.AppSpec.Deployment.EnableNonGdprRegionsPrivacyPolicy = true;
        KivoSdk::Initialize(env);
        player.Wait(1);
        EXPECT_EQ(privacy->told, told) << language;
        PrivacyManager::AfterRefusePrivacy();
        EXPECT_EQ(privacy->told, std::string(told) + "no ") << language;
        engine::ThisDevice().language = "en";
    }
}

TEST_F(ConsentTest, ParsesTheStatusOfTheConsentForm)
{
    // The status may be a number or a number as text. One that can't be read gives Unknown, while
    // another action, data that is no object and broken JSON give NotAvailable.
    const std::pair<const char*, UMPConsentStatus> cases[]{
        {R"({"action": "gdpr", "data": {"status": 3, "msg": "done"}})", UMPConsentStatus::Obtained},
        {R"({"action": "gdpr", "data": {"status": "2"}})", UMPConsentStatus::Required},
        {R"({"action": "gdpr", "data": {"status": "soon"}})", UMPConsentStatus::Unknown},
        {R"({"action": "gdpr", "data": 3})", UMPConsentStatus::NotAvailable},
        {R"({"action": "att", "data": {"status": 3}})", UMPConsentStatus::NotAvailable},
        {"[3", UMPConsentStatus::NotAvailable}};
    for (const auto& [answer, status] : cases)
        EXPECT_EQ(ParseConsentStatus(answer), status) << answer;
    EXPECT_EQ(player.Errors().size(), 3u);
}

// Grants the permission after 40 s.
struct SlowNotificationAgent : INotificationAgent, engine::Service
{
    std::string status = "denied";
    int consumed = 0;
    std::map<std::string, std::string> channels;

    std::string Status() override { return status; }
    engine::Future<std::string> Request() override
    {
        co_await engine::RealSeconds(40);
        // Changes status as well as returning it, so Status() agrees with the answer from then on.
        co_return status = "granted";
    }
    void RegisterChannel(const NotificationChannel& channel) override
    {
        channels[channel.Id] = channel.Name + ": " + channel.Description;
    }
    void ConsumeReddot() override { ++consumed; }
};

TEST_F(ConsentTest, NotificationPermissionMayBeGrantedAfterTheTimeout)
{
    auto slow = std::make_shared<SlowNotificationAgent>();
    PlatformServices::Register<INotificationAgent>(slow);
    AppEnv env;
    env.AppSpec.Deployment.AutoRequestNotificationPermission = true;
    env.AppSpec.Deployment.AutoConsumeNotificationReddot = true;
    KivoSdk::Initialize(env);
    NotificationManager& notifications = NotificationManager::Instance();
    // The agent needs 40 s, but the caller gets the old status within 31 s. The request itself
    // goes on: 10 s later, at 41 s, the grant has reached the observable.
    auto status = notifications.CheckNotificationStatus(true);
    player.Wait(31);
    EXPECT_EQ(status.Result(), "denied") << "the wait is limited";
    EXPECT_EQ(slow->channels.size(), 4);
    EXPECT_EQ(slow->channels["kivo_push_urgent"],
              "Push urgent: Push notification channel for [kivo_push_urgent]");
    engine::ThisDevice().focused.Set(true);
    // Gaining focus consumes nothing while the permission is denied.
    EXPECT_EQ(slow->consumed, 0);
    player.Wait(10);
    EXPECT_EQ(notifications.ObservableNotificationStatus().Get(), "granted");
    engine::ThisDevice().focused.Set(true);
    EXPECT_EQ(slow->consumed, 1);
}

TEST_F(ConsentTest, NotificationsAreDeniedWithoutAnAgent)
{
    NotificationManager& notifications = NotificationManager::Instance();
    // Granted until nullptr replaces the agent; from then on a request is answered with denied,
    // without a wait, and the observable follows.
    EXPECT_TRUE(notifications.IsNotificationPermissionGranted());
    PlatformServices::Register<INotificationAgent>(nullptr);
    auto status = notifications.RequestNotificationPermission();
    EXPECT_EQ(status.Result(), "denied");
    EXPECT_EQ(notifications.ObservableNotificationStatus().Get(), "denied");
}

} // namespace
} // namespace sdk
