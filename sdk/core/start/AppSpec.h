#pragma once

#include "engine/assets/Data.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/OfflineLog.h"
#include "sdk/core/start/AdsProfile.h"
#include <map>
#include <optional>
#include <vector>

namespace sdk
{

// The app's names and ids, and its addresses.
struct AppDetails
{
    std::string SaasAppId;        // at the maker's back end
    std::string Authority;        // host of its web site
    std::string StoragePrefix;    // of the names that the SDK stores
    std::string DefaultCdnPrefix; // the content server, without a slash at the end
    std::string AndroidGooglePlayUrl, IosAppStoreUrl;
    std::string PolicyUrl, TermsUrl;
    std::string EmailUrl; // of support: an address
    std::string PackageName, BundleId;
    std::string FacebookAppId, GameServiceClientId;

    const std::string& AppId() const { return PackageName; }

    void Fields(auto& field)
    {
        field("SaasAppId", SaasAppId), field("Authority", Authority), field("StoragePrefix", StoragePrefix);
        field("DefaultCdnPrefix", DefaultCdnPrefix), field("AndroidGooglePlayUrl", AndroidGooglePlayUrl);
        field("IosAppStoreUrl", IosAppStoreUrl), field("PolicyUrl", PolicyUrl), field("TermsUrl", TermsUrl);
        field("EmailUrl", EmailUrl), field("PackageName", PackageName), field("BundleId", BundleId);
        field("FacebookAppId", FacebookAppId), field("GameServiceClientId", GameServiceClientId);
    }

    friend bool operator==(const AppDetails&, const AppDetails&) = default;
};

// What becomes of a credential that belongs to another account already.
enum class BindCredentialStrategy { ForceBind, PromptOnConflict, IgnoreOnConflict };

// How the SDK behaves in this app.
struct Deployment
{
    int PropertyCacheSize = 0;                          // stored properties that are kept in memory
    int LogFileSizeLimit = OfflineLog::DefaultFileSize; // bytes
    int LogFileCount = OfflineLog::DefaultFileCount;
    LogLevel PersistentLogLevel = LogLevel::Verbose; // the lowest that goes to the files
    LogLevel RuntimeLogLevel = LogLevel::Verbose;    // the lowest that is shown
    std::vector<std::string> ConversionEvents;
    int ApiConnectTimeout = 0; // ms, of the maker's back end
    int ApiReceiveTimeout = 0; // ms
    int AdjustDeferredAdRevenueDuration = 0;
    int FullscreenAdsMinInterval = 0; // seconds between two
    int PurchaseEventTrigger = 1;     // advertisements count as a purchase from 0.01 on; 2: from 0.2 on
    BindCredentialStrategy BindGameCredentialStrategy = BindCredentialStrategy::ForceBind;
    bool AutoRequestNotificationPermission = false; // when the SDK starts
    bool ShouldPreloadInterstitialByChecker = false;
    bool ShouldPreloadNativeInterstitialByChecker = false;
    bool EnabledCustomConsents = false;             // the app asks for consent itself
    long long MinimumFetchRemoteConfigInterval = 0; // ms
    bool AdjustEnableAdService = false;
    std::vector<double> CumulativeRevenueThresholds; // of advertisements, each of which is an event
    bool EnabledKivoAnalyticsStrategy = false;       // rules from afar say which event goes where
    std::string AppleGameServiceMinIosVersion;
    bool AutoConsumeNotificationReddot = false;
    int AutoDisposeIntervalInMinutes = -1; // of cached objects that nobody uses; -1: never
    int WaitForAttUserAuthorizationInSeconds = 0;
    bool EnableNonGdprRegionsPrivacyPolicy = false; // outside of Europe the privacy policy counts as accepted
    bool EnabledSyncSystem = false;
    bool EnabledAnonymousSync = false;
    bool IsEnabledEnhancedKivoAb = false;
    bool EnabledReportAdsException = false;

    void Fields(auto& field)
    {
        field("PropertyCacheSize", PropertyCacheSize), field("LogFileSizeLimit", LogFileSizeLimit);
        field("LogFileCount", LogFileCount), field("PersistentLogLevel", PersistentLogLevel);
        field("RuntimeLogLevel", RuntimeLogLevel), field("ConversionEvents", ConversionEvents);
        field("ApiConnectTimeout", ApiConnectTimeout), field("ApiReceiveTimeout", ApiReceiveTimeout);
        field("AdjustDeferredAdRevenueDuration", AdjustDeferredAdRevenueDuration);
        field("FullscreenAdsMinInterval", FullscreenAdsMinInterval);
        field("PurchaseEventTrigger", PurchaseEventTrigger);
        field("BindGameCredentialStrategy", BindGameCredentialStrategy);
        field("AutoRequestNotificationPermission", AutoRequestNotificationPermission);
        field("ShouldPreloadInterstitialByChecker", ShouldPreloadInterstitialByChecker);
        field("ShouldPreloadNativeInterstitialByChecker", ShouldPreloadNativeInterstitialByChecker);
        field("EnabledCustomConsents", EnabledCustomConsents);
        field("MinimumFetchRemoteConfigInterval", MinimumFetchRemoteConfigInterval);
        field("AdjustEnableAdService", AdjustEnableAdService);
        field("CumulativeRevenueThresholds", CumulativeRevenueThresholds);
        field("EnabledKivoAnalyticsStrategy", EnabledKivoAnalyticsStrategy);
        field("AppleGameServiceMinIosVersion", AppleGameServiceMinIosVersion);
        field("AutoConsumeNotificationReddot", AutoConsumeNotificationReddot);
        field("AutoDisposeIntervalInMinutes", AutoDisposeIntervalInMinutes);
        field("WaitForAttUserAuthorizationInSeconds", WaitForAttUserAuthorizationInSeconds);
        field("EnableNonGdprRegionsPrivacyPolicy", EnableNonGdprRegionsPrivacyPolicy);
        field("EnabledSyncSystem", EnabledSyncSystem), field("EnabledAnonymousSync", EnabledAnonymousSync);
        field("IsEnabledEnhancedKivoAb", IsEnabledEnhancedKivoAb);
        field("EnabledReportAdsException", EnabledReportAdsException);
    }
};

// What the SDK has to know of the app that it works for: assets/Resources/AppSpec.json.
struct AppSpec
{
    std::string AppName, Flavor;
    sdk::AppDetails AppDetails;
    sdk::Deployment Deployment;
    sdk::AdsProfile AdsProfile;
    std::map<std::string, engine::JsonText> RemoteConfigDefaults; // used until others are fetched
    std::map<std::string, std::string> ConvertedKeys; // of remote configuration: ours, and the service's

    // The web service of the accounts, as "https://..". Empty: they stay on this machine. The other one is
    // for the debug mode.
    std::string ApiHost, ApiDebugHost;

    std::string AttributionDevKey, AttributionAppId; // of the app at the install-attribution service

    // The maker's chat, to which developers can send the log files: "https://../cgi-bin/webhook/send?key=..".
    std::string ChatWebhook;

    void Fields(auto& field)
    {
        field("AppName", AppName), field("Flavor", Flavor), field("AppDetails", AppDetails);
        field("Deployment", Deployment), field("AdsProfile", AdsProfile);
        field("RemoteConfigDefaults", RemoteConfigDefaults), field("ConvertedKeys", ConvertedKeys);
        field("ApiHost", ApiHost), field("ApiDebugHost", ApiDebugHost);
        field("AttributionDevKey", AttributionDevKey), field("AttributionAppId", AttributionAppId);
        field("ChatWebhook", ChatWebhook);
    }
};

namespace KivoSpecFactory
{

// There is one flavor, "main". None for any other.
std::optional<AppSpec> Create(const std::string& flavor);

} // namespace KivoSpecFactory

} // namespace sdk
