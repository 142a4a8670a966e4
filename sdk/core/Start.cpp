/*
 * Starts the SDK in two phases. KivoSdk::Initialize sets up the log and launches InitializeModules
 * as one shared task, which first awaits a fixed sequence of steps and then starts the background
 * initialization without waiting for its results. An exception that leaves an awaited step ends
 * the attempt, and StartState remembers how far it came, so that the next call of Initialize goes
 * on there. Failures caught in the background steps are only reported. The observable for being
 * initialized is set last.
 */
#include "engine/values/Format.h"
#include "sdk/core/account/AccountManager.h"
#include "sdk/core/account/PushMessagingManager.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/analytics/AnalyticsObserver.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/consent/PrivacyManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/lifecycle/LifecycleManager.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/KivoSettings.h"

// Initialization of the SDK. The only file that depends on all of its modules.
namespace sdk
{

using engine::Format;
using engine::Task;

static constexpr auto Tag = "KivoSdk";

static void ReportFailure(const std::string& step, const std::exception& error)
{
    // Only the address of the error is passed, and it is valid no longer than the caller's catch
    // block.
    KivoSdk::CrashCaptured({Tag, step + " failed", &error, LogLevel::Error, true});
}

// Runs one step of the initialization. Exceptions are logged and reported, so the next step always runs.
template <class Step> static void Run(const std::string& phase, const std::string& name, Step step)
{
    Log::D("KivoSdk." + phase + ": Calling " + name, Tag);
    try
    {
        step();
    }
    catch (const std::exception& error)
    {
        ReportFailure(name, error);
    }
}

// ---------------------------------------------------------------- awaited initialization

static Task Migrate()
{
    // Collected first and run afterwards, as the lambda is no coroutine and can't await them. If
    // it isn't called, the list stays empty and nothing is migrated.
    std::vector<std::function<Task()>> migrators;
    KivoSdk::UseDelegate(&IKivoSdkProtocol::MigrationDelegate, "KivoSdk: Migration failed",
                         [&](IMigrationDelegate& app) { migrators = app.Migrators(); });
    // Each migrator is awaited before the next, so they run in the delegate's order, and one that
    // throws doesn't keep the later ones from running.
    for (const auto& migrate : migrators)
        try
        {
            co_await migrate();
        }
        catch (const std::exception& error)
        {
            Log::W("Migration failed ", Tag, &error);
        }
}

static Task PrepareAnalytics()
{
    KivoAnalytics& analytics = KivoAnalytics::Instance();
    KivoSdk::UseDelegate(&IKivoSdkProtocol::AnalyticsDelegate, "CustomTransmitters failed",
                         [&](IAnalyticsDelegate& app) {
                             for (const auto& transmitter : app.CustomTransmitters())
                                 analytics.RegisterTransmitter(transmitter);
                         });
    // Comes after the registration, so that the app's transmitters are there when analytics gets
    // ready.
    analytics.Prepare();
    return {};
}

static Task PrepareAds()
{
    // Stays null when the app supplies no ads SDK; AdsManager is prepared all the same.
    std::shared_ptr<KivoAdsSdk> ads;
    KivoSdk::UseDelegate(&IKivoSdkProtocol::AdsSpecDelegate, "BuildAdsSdk failed",
                         [&](IAdsSpecDelegate& app) { ads = app.BuildAdsSdk(); });
    AdsManager::Instance().Prepare(std::move(ads));
    return {};
}

static Task PrepareDatabase()
{
    Log::D("KivoSdk: Initializing database", Tag);
    try
    {
        co_await AppProperty::Initialize();
    }
    catch (const std::exception& error)
    {
        ReportFailure("PrepareDatabase", error); // the start goes on without the database
    }
    co_await Migrate();
    Run("PrepareDatabase", "KivoSettings", [] { KivoSettings::Instance(); });
}

namespace
{
struct StartState
{
    Task task;
    size_t stepsDone = 0; // after a failure, the next start goes on from here
    // Set at the first call, so that a repeated start doesn't set up the log again.
    bool hasLog = false;
};
} // namespace

static Task DispatchInitializeSync()
{
    // The order matters twice: the steps run in it, and stepsDone is an index into it. The lambdas
    // with Task() call a function for its effect and return an empty task, to fit the common type.
    const std::pair<std::string, std::function<Task()>> steps[]{
        {"PrepareDatabase", PrepareDatabase},
        {"RemoteConfigManager.Prepare", [] { return RemoteConfigManager::Instance().Prepare(), Task(); }},
        {"AccountManager.Prepare", [] { return AccountManager::Instance().Prepare(), Task(); }},
        {"KivoAnalytics.Prepare", PrepareAnalytics},
        {"AnalyticsObserver.ObserveAll", [] { return AnalyticsObserver::Instance().ObserveAll(), Task(); }},
        {"AdsManager.Prepare", PrepareAds},
        {"_kivoRoot.DispatchSyncInitialize", [] { return KivoSdk::Root().DispatchSyncInitialize(); }}};
    const std::string phase = "KivoSdk.DispatchInitializeSync: ";
    // done refers to the count in StartState and grows only after a step has succeeded. If
    // AccountManager.Prepare, at index 2, throws, it stays 2, and the next attempt begins with
    // that step and skips the two before it.
    for (size_t& done = engine::The<StartState>().stepsDone; done < std::size(steps); ++done)
    {
        const auto& [name, step] = steps[done];
        Log::D(phase + "Calling " + name, Tag);
        try
        {
            co_await step();
        }
        catch (const std::exception& error)
        {
            Log::W(phase + name + " failed", Tag, &error);
            // Passed on, so that InitializeModules stops before the background phase and the
            // observable stays unset.
            throw;
        }
        Log::D(phase + name + " completed", Tag);
    }
    Log::D(phase + "Completed", Tag);
}

// ---------------------------------------------------------------- background initialization

static void RequestConsents()
{
    if (KivoSdk::Deployment().EnabledCustomConsents)
        Log::I("[SDK] --- custom consents enabled, skipping consent request ---");
    else
        ConsentManager::Instance().DispatchRequestConsents();
}

static Task CheckNotificationStatus()
{
    const bool autoRequest = KivoSdk::Deployment().AutoRequestNotificationPermission;
    const std::string status = co_await NotificationManager::Instance().CheckNotificationStatus(autoRequest);
    Log::I("[SDK] --- check notification status: " + status);
}

// Starts the modules without waiting for them. Some wait for others by themselves: analytics for the consent
// state, and ads for a signed-in user and the network.
static void DispatchInitializeAsync()
{
    const std::string phase = "DispatchInitializeAsync";
    Run(phase, "InitializeCommon", [] { NetworkUtils::Instance().Initialize(); });
    Run(phase, "InitializeRemoteConfig", [] { RemoteConfigManager::Instance().Initialize(); });
    Run(phase, "InitializePushMessaging", [] { PushMessagingManager::Instance().Initialize(); });
    Run(phase, "InitializeAnalytics", [] { KivoAnalytics::Instance().Initialize(); });
    Run(phase, "InitializeAccount", [] { AccountManager::Instance().Initialize(); });
    Run(phase, "InitializeAds", [] { AdsManager::Instance().Initialize(); });
    Run(phase, "InitConsent", [] {
        // Both calls share one step, so no consents are requested if RefreshConsents throws.
        ConsentManager::Instance().RefreshConsents();
        RequestConsents();
    });
    Run(phase, "InitNotification", [] {
        NotificationManager::Instance().ConsumeReddotOnResume();
        // The task isn't awaited: the start doesn't wait for the notification status.
        CheckNotificationStatus();
    });
    if (KivoSdk::InitWebsocket)
        Run(phase, "InitWebsocket", KivoSdk::InitWebsocket);
    Run(phase, "KivoRoot.DispatchAsyncInitialize", [] { KivoSdk::Root().DispatchAsyncInitialize(); });
}

static void CheckNonGdprRegionsPrivacyPolicy()
{
    const bool isEnabled = KivoSdk::Deployment().EnableNonGdprRegionsPrivacyPolicy;
    Log::I(Format("[SDK] DispatchCheckNonGdprRegionsPrivacyPolicyAsync config: {0}", isEnabled), Tag);
    if (!isEnabled)
        return;
    const bool isEea = RegionUtils::IsEea();
    Log::I(Format("[SDK] DispatchCheckNonGdprRegionsPrivacyPolicyAsync isEea: {0}", isEea), Tag);
    // Outside the EEA the code for an accepted policy runs without a question here; inside it
    // nothing is done.
    if (!isEea)
        PrivacyManager::AfterAcceptPrivacy();
}

static void InitializeLog()
{
    const AppSpec& app = KivoSdk::Spec();
    Log::Init(app.AppName, app.Deployment.LogFileSizeLimit, app.Deployment.LogFileCount,
              app.Deployment.PersistentLogLevel, app.Deployment.RuntimeLogLevel);
    std::string arguments;
    // Launch arguments may hold secrets, so they are masked before they get into the log: a value
    // with a secret name is replaced as a whole, and the others go through RedactSecrets.
    for (const auto& [key, value] : LaunchArgsService::Bundle())
        arguments +=
            (arguments.empty() ? "" : ", ") + key + "=" + (IsSecretName(key) ? "***" : RedactSecrets(value));
    Log::I("Cached launch args: {" + arguments + "}", "LaunchArgsService");
    Log::D("KivoSdk AppSpec - AppName: " + app.AppName + ", Flavor: " + app.Flavor, Tag);
    // Comes before the first module step, so that crashes during the start can be observed as
    // well.
    AnalyticsObserver::Instance().ObserveCrashes();
}

static Task InitializeModules(Task begun)
{
    // Waits until Initialize has stored this task in StartState. Otherwise a module that calls
    // Initialize could find no running start and launch a second one.
    co_await begun;
    co_await DispatchInitializeSync();
    Run("Initialize", "LifecycleManager.Init", [] { LifecycleManager::Instance().Init(); });
    DispatchInitializeAsync();
    Run("Initialize", "DispatchCheckNonGdprRegionsPrivacyPolicyAsync", CheckNonGdprRegionsPrivacyPolicy);
    // Reached only after all awaited steps; the background modules have been started but may still
    // be at work.
    KivoSdk::ObservableInitialized().Set(true);
}

Task KivoSdk::Initialize(AppEnv env)
{
    SetAppEnv(std::move(env)); // the app may have called it already
    auto& state = engine::The<StartState>();
    if (!std::exchange(state.hasLog, true))
        InitializeLog();
    Task& start = state.task;
    // A call during a start joins it, and one after a completed start launches nothing. After a
    // failed attempt neither condition holds it back, so a new one begins.
    if (!start.Running() && !ObservableInitialized().Get())
    {
        engine::Future<bool> begun;
        start = InitializeModules(begun);
        begun(true); // only now, as a module may call this function, too
    }
    return start.Over(); // a task of its own, so that stopping it doesn't stop the start
}

} // namespace sdk
