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

// The app's ids, URLs and store links.
struct AppDetails
{
    std::string SaasAppId;        // app id at the back end
    std::string Authority;        // host name of the app's web site
    std::string StoragePrefix;    // prefix for stored keys; unused
    std::string DefaultCdnPrefix; // base URL of the CDN, without a trailing slash
    std::string AndroidGooglePlayUrl, IosAppStoreUrl;
    std::string PolicyUrl, TermsUrl;
    std::string EmailUrl; // support e-mail address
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

// What to do when a credential is already bound to another account.
enum class BindCredentialStrategy { ForceBind, PromptOnConflict, IgnoreOnConflict };

// Options of the SDK for this app. Unused ones are read from the file, but have no effect.
struct Deployment
{
    int PropertyCacheSize = 0;                          // unused: all properties are kept in memory
    int LogFileSizeLimit = OfflineLog::DefaultFileSize; // bytes
    int LogFileCount = OfflineLog::DefaultFileCount;
    LogLevel PersistentLogLevel = LogLevel::Verbose; // minimum level for the log files
    LogLevel RuntimeLogLevel = LogLevel::Verbose;    // minimum level for the engine's log
    std::vector<std::string> ConversionEvents;       // unused
    int ApiConnectTimeout = 15'000;                  // ms, for requests to the back end
    int ApiReceiveTimeout = 15'000;                  // ms
    int AdjustDeferredAdRevenueDuration = 0;         // unused
    int FullscreenAdsMinInterval = 0;                // seconds between two full-screen ads
    // Sum of ad revenue that counts as a purchase: 0.01 USD (1) or 0.2 USD (2).
    int PurchaseEventTrigger = 1;
    BindCredentialStrategy BindGameCredentialStrategy = BindCredentialStrategy::ForceBind;
    bool AutoRequestNotificationPermission = false; // when the SDK starts
    bool ShouldPreloadInterstitialByChecker = false;
    bool ShouldPreloadNativeInterstitialByChecker = false;
    bool EnabledCustomConsents = false; // the app asks for consent itself
    // ms, from 15 minutes to a day
    long long MinimumFetchRemoteConfigInterval = 7'200'000;
    bool AdjustEnableAdService = false;              // unused
    std::vector<double> CumulativeRevenueThresholds; // sums of ad revenue (USD) that log an event
    bool EnabledKivoAnalyticsStrategy = false;       // use AnalyticsConfig::rules
    std::string AppleGameServiceMinIosVersion;       // unused
    bool AutoConsumeNotificationReddot = false;      // remove the notification badge on each return
    int AutoDisposeIntervalInMinutes = -1;           // unused
    int WaitForAttUserAuthorizationInSeconds = 0;    // unused
    bool EnableNonGdprRegionsPrivacyPolicy = false;  // privacy policy counts as accepted outside the EEA
    bool EnabledSyncSystem = false;                  // unused
    bool EnabledAnonymousSync = false;               // unused
    bool IsEnabledEnhancedKivoAb = false;            // unused
    bool EnabledReportAdsException = false;          // report failed queries of an ad's state
    bool EnableErrorLog = false;                     // log errors of IAnalyticsAgent as events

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
        field("EnableErrorLog", EnableErrorLog);
    }
};

// The SDK's config for this app: assets/Resources/AppSpec.json.
struct AppSpec
{
    std::string AppName, Flavor;
    sdk::AppDetails AppDetails;
    sdk::Deployment Deployment;
    sdk::AdsProfile AdsProfile;
    std::map<std::string, engine::JsonText> RemoteConfigDefaults; // for keys that haven't been fetched
    std::map<std::string, std::string> ConvertedKeys; // remote config: our key to the service's key

    // Base URL of the account server, "https://..". If it is empty, accounts stay on this device.
    // ApiDebugHost replaces it in debug mode.
    std::string ApiHost, ApiDebugHost;

    std::string AttributionDevKey, AttributionAppId; // at the install attribution service

    // Where IAnalyticsAgent uploads events: the base URL, and IP addresses in case DNS fails.
    std::string AnalyticsUploadUrl;
    std::vector<std::string> AnalyticsUploadAddresses;

    // Chat webhook for log files, see WeChatRobot: "https://../cgi-bin/webhook/send?key=..".
    std::string ChatWebhook;

    void Fields(auto& field)
    {
        field("AppName", AppName), field("Flavor", Flavor), field("AppDetails", AppDetails);
        field("Deployment", Deployment), field("AdsProfile", AdsProfile);
        field("RemoteConfigDefaults", RemoteConfigDefaults), field("ConvertedKeys", ConvertedKeys);
        field("ApiHost", ApiHost), field("ApiDebugHost", ApiDebugHost);
        field("AttributionDevKey", AttributionDevKey), field("AttributionAppId", AttributionAppId);
        field("AnalyticsUploadUrl", AnalyticsUploadUrl);
        field("AnalyticsUploadAddresses", AnalyticsUploadAddresses);
        field("ChatWebhook", ChatWebhook);
    }
};

namespace KivoSpecFactory
{

// Reads the app's config. The only flavor is "main"; returns nullopt for any other.
std::optional<AppSpec> Create(const std::string& flavor);

} // namespace KivoSpecFactory

} // namespace sdk
