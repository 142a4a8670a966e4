#include "sdk/core/start/KivoSdk.h"

#include "engine/core/Clock.h"
#include "engine/core/Format.h"
#include "sdk/core/lifecycle/LifecycleManager.h"
#include "sdk/core/services/AccountManager.h"
#include "sdk/core/services/AdsManager.h"
#include "sdk/core/services/ConsentManager.h"
#include "sdk/core/services/KivoAnalytics.h"
#include "sdk/core/services/KivoSettings.h"
#include "sdk/core/services/NotificationManager.h"
#include "sdk/core/services/PrivacyManager.h"
#include "sdk/core/services/RegionUtils.h"
#include "sdk/core/services/RemoteConfigManager.h"

namespace sdk
{

using engine::Format;
using engine::Task;

static constexpr auto Tag = "KivoSdk";

namespace
{
struct Sdk
{
    AppEnv env;
    long long startedAt = 0; // Unix ms
    engine::Value<bool> initialized = false;
};
} // namespace

static Sdk& TheSdk()
{
    return engine::The<Sdk>();
}

// ---- The start

static void ReportFailure(const std::string& step, const std::exception& error)
{
    KivoSdk::CrashCaptured({Tag, step + " failed", &error, LogLevel::Error, true});
}

// What the step throws is logged and reported, and the next one comes all the same.
template <class Step> static void Run(const std::string& name, Step step)
{
    Log::D("Calling " + name, Tag);
    try
    {
        step();
    }
    catch (const std::exception& error)
    {
        ReportFailure(name, error);
    }
}

static Task InitializePackages(std::shared_ptr<KivoRoot> root)
{
    try
    {
        co_await root->DispatchSyncInitialize();
    }
    catch (const std::exception& error)
    {
        ReportFailure("KivoRoot.DispatchSyncInitialize", error);
    }
}

static void RequestConsents()
{
    if (KivoSdk::Deployment().EnabledCustomConsents)
    {
        Log::I("[SDK] --- custom consents enabled, skipping consent request ---");
        return;
    }
    Log::I("[SDK] --- start consent ---");
    Log::I(Format("[SDK] --- consent status: {0}", ConsentManager::RequestConsents()));
}

static void CheckNotificationStatus()
{
    std::string status = NotificationManager::RequestNotificationPermission();
    KivoAnalytics::Instance().SetUserProperty("noti_perm", status);
    Log::I("[SDK] --- check notification status: " + status);
}

static void CheckNonGdprRegionsPrivacyPolicy()
{
    if (KivoSdk::Deployment().EnableNonGdprRegionsPrivacyPolicy && !RegionUtils::IsEea())
        PrivacyManager::AfterAcceptPrivacy();
}

Task KivoSdk::Initialize(AppEnv env)
{
    Sdk& sdk = TheSdk();
    if (sdk.startedAt)
        co_return;
    sdk.startedAt = engine::Clock::UnixMs();
    sdk.env = std::move(env);
    Log::Init(AppName(), Deployment().LogFileSizeLimit, Deployment().LogFileCount,
              Deployment().PersistentLogLevel, Deployment().RuntimeLogLevel);

    Run("KivoSettings", [] { KivoSettings::Instance(); });
    Run("RemoteConfigManager.Prepare", [] { RemoteConfigManager::Instance().Prepare(); });
    Run("AdsManager.Prepare", [] { AdsManager::Instance().Prepare(); });
    Run("AccountManager.Prepare", AccountManager::Prepare);
    co_await InitializePackages(sdk.env.Root);

    Run("LifecycleManager.Init", [] { LifecycleManager::Instance().Init(); });
    Run("RemoteConfigManager.Initialize", [] { RemoteConfigManager::Instance().Initialize(); });
    Run("RequestConsents", RequestConsents);
    Run("CheckNotificationStatus", CheckNotificationStatus);
    Run("KivoRoot.DispatchAsyncInitialize", [&] { sdk.env.Root->DispatchAsyncInitialize(); });
    Run("CheckNonGdprRegionsPrivacyPolicy", CheckNonGdprRegionsPrivacyPolicy);
    sdk.initialized.Set(true);
}

engine::Value<bool>& KivoSdk::ObservableInitialized()
{
    return TheSdk().initialized;
}
long long KivoSdk::ElapsedSinceSdkInitInMillis()
{
    return engine::Clock::UnixMs() - TheSdk().startedAt;
}

// ---- The app

const std::string& KivoSdk::AppName()
{
    return TheSdk().env.AppSpec.AppName;
}
const AppDetails& KivoSdk::Details()
{
    return TheSdk().env.AppSpec.AppDetails;
}
const sdk::Deployment& KivoSdk::Deployment()
{
    return TheSdk().env.AppSpec.Deployment;
}
const std::map<std::string, engine::JsonText>& KivoSdk::RemoteConfigDefaults()
{
    return TheSdk().env.AppSpec.RemoteConfigDefaults;
}
IKivoSdkProtocol& KivoSdk::Protocol()
{
    return *TheSdk().env.Protocol;
}

void KivoSdk::CrashCaptured(const CrashRecord& record)
{
    try
    {
        if (ICrashMonitor* monitor = Protocol().CrashMonitor())
            monitor->OnCrashCaptured(record);
    }
    catch (const std::exception& error)
    {
        Log::W("KivoSdk.RecordCrash action failed", Tag, &error);
    }
    Log::Write(record.Level, record.Message, record.Type, record.Cause);
    if (record.ReportToCrashReporter && record.Cause)
        KivoAnalytics::Instance().LogException(*record.Cause);
}

} // namespace sdk
