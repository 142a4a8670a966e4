#include "engine/core/Format.h"
#include "sdk/core/account/AccountManager.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/consent/PrivacyManager.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/lifecycle/LifecycleManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"

// The start of the SDK, which is the only one to know all its parts.
namespace sdk
{

using engine::Format;
using engine::Task;

static constexpr auto Tag = "KivoSdk";

static void ReportFailure(const std::string& step, const std::exception& error)
{
    KivoSdk::CrashCaptured({Tag, step + " failed", &error, LogLevel::Error, true});
}

// An exception in the step is logged and reported, and the next step runs all the same.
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
    std::shared_ptr<KivoRoot> root = env.Root;
    if (!Introduce(std::move(env)))
        co_return;
    Log::Init(AppName(), Deployment().LogFileSizeLimit, Deployment().LogFileCount,
              Deployment().PersistentLogLevel, Deployment().RuntimeLogLevel);

    Run("KivoAnalytics", [] { KivoAnalytics::Instance(); }); // hears of whatever fails
    Run("KivoSettings", [] { KivoSettings::Instance(); });
    Run("RemoteConfigManager.Prepare", [] { RemoteConfigManager::Instance().Prepare(); });
    Run("AdsManager.Prepare", [] { AdsManager::Instance().Prepare(); });
    Run("AccountManager.Prepare", AccountManager::Prepare);
    co_await InitializePackages(root);

    Run("LifecycleManager.Init", [] { LifecycleManager::Instance().Init(); });
    Run("RemoteConfigManager.Initialize", [] { RemoteConfigManager::Instance().Initialize(); });
    Run("RequestConsents", RequestConsents);
    Run("CheckNotificationStatus", CheckNotificationStatus);
    Run("KivoRoot.DispatchAsyncInitialize", [&] { root->DispatchAsyncInitialize(); });
    Run("CheckNonGdprRegionsPrivacyPolicy", CheckNonGdprRegionsPrivacyPolicy);
    ObservableInitialized().Set(true);
}

} // namespace sdk
