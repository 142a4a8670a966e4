#pragma once

#include "engine/tasks/Future.h"
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace sdk
{

class AnalyticsTransmitter;
class KivoAdsSdk;
enum class AdCause;
struct AnalyticsConfig;
struct CrashRecord;
struct ImpressionData;
struct KivoShortcutItem;
struct KivoUser;

// The player's progress, for analytics events. The SDK itself only asks for LevelName.
class IGameAttributeDelegate
{
public:
    virtual ~IGameAttributeDelegate() = default;
    virtual std::string LevelName() const = 0;
    virtual int Level() const = 0;
    virtual int BestLevel() const = 0;
};

// Callbacks for the sign-in of an account.
class IAccountAuthDelegate
{
public:
    virtual ~IAccountAuthDelegate() = default;
    virtual void OnAnonymousLogin(const KivoUser&) {} // a new account was created
    virtual void OnRestore(const KivoUser&) {}        // the account of an earlier run was restored
};

class IAdsSpecDelegate
{
public:
    virtual ~IAdsSpecDelegate() = default;
    virtual std::shared_ptr<KivoAdsSdk> BuildAdsSdk() = 0; // nullptr: the app shows no ads

    // Returns a function that is awaited before the ads SDK starts. Its result false means: no ads in this run.
    virtual std::function<engine::Future<bool>()> DeferredInitPredictor() { return {}; }

    // The answers of AdsManager::CanShowInterstitial. nullopt: it decides by the minimum interval. Of the
    // functions that show ads, only AdsController::ShowInterstitialAd asks.
    virtual std::optional<AdCause> CanShowInterstitial(const std::string& /*scene*/) { return {}; }
    virtual std::optional<AdCause> CanShowNativeInterstitial(const std::string& /*scene*/) { return {}; }
};

class IAnalyticsDelegate
{
public:
    virtual ~IAnalyticsDelegate() = default;

    // Additional transmitters for analytics events. They are called in this order.
    virtual std::vector<std::shared_ptr<AnalyticsTransmitter>> CustomTransmitters() { return {}; }

    // Called with each fetched config. May change it, and add rules for events, which need
    // Deployment::EnabledKivoAnalyticsStrategy in AppSpec.json.
    virtual void BuildAnalyticsConfig(AnalyticsConfig&) {}

    // Called when the accumulated ad revenue counts as a purchase. Return false to not report it to Facebook
    // yet: the amount is then added to the next purchase.
    virtual bool ShouldReportPurchase(double /*total*/, const ImpressionData&) { return true; }
};

// Migrations of data that earlier versions of the app have stored. They run before the SDK's managers start.
class IMigrationDelegate
{
public:
    virtual ~IMigrationDelegate() = default;
    virtual std::vector<std::function<engine::Task()>> Migrators() = 0;
};

// Quick actions in the menu of the app icon (home screen shortcuts). Never called, as no platform
// service shows them.
class IKivoShortcutDelegate
{
public:
    virtual ~IKivoShortcutDelegate() = default;
    virtual std::vector<KivoShortcutItem> BuildDynamicShortcutItems() = 0;
    virtual bool TryHandleShortcutItem(const KivoShortcutItem& item) = 0;
};

class ICrashMonitor
{
public:
    virtual ~ICrashMonitor() = default;
    virtual void OnCrashCaptured(const CrashRecord& record) = 0;
};

// The delegates through which the SDK calls the app. All are optional, and the app owns them.
class IKivoSdkProtocol
{
public:
    virtual ~IKivoSdkProtocol() = default;
    virtual IGameAttributeDelegate* GameAttributeDelegate() { return nullptr; }
    virtual IAccountAuthDelegate* AccountAuthDelegate() { return nullptr; }
    virtual IAdsSpecDelegate* AdsSpecDelegate() { return nullptr; }
    virtual IAnalyticsDelegate* AnalyticsDelegate() { return nullptr; }
    virtual IMigrationDelegate* MigrationDelegate() { return nullptr; }
    virtual IKivoShortcutDelegate* ShortcutDelegate() { return nullptr; }
    virtual ICrashMonitor* CrashMonitor() { return nullptr; }
};

} // namespace sdk
