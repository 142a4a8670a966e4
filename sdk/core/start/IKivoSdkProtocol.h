#pragma once

#include "engine/core/Task.h"
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace sdk
{

class AnalyticsTransmitter;
class KivoAdsSdk;
struct CrashRecord;
struct ImpressionData;
struct KivoShortcutItem;
struct KivoUser;

// Where the player stands.
class IGameAttributeDelegate
{
public:
    virtual ~IGameAttributeDelegate() = default;
    virtual std::string LevelName() const = 0;
    virtual int Level() const = 0;
    virtual int BestLevel() const = 0;
};

// Hears of the account.
class IAccountAuthDelegate
{
public:
    virtual ~IAccountAuthDelegate() = default;
    virtual void OnAnonymousLogin(const KivoUser&) {} // it is new
    virtual void OnRestore(const KivoUser&) {}        // it was there from an earlier start
};

class IAdsSpecDelegate
{
public:
    virtual ~IAdsSpecDelegate() = default;
    virtual std::shared_ptr<KivoAdsSdk> BuildAdsSdk() = 0; // what shows advertisements; null: nothing
};

class IAnalyticsDelegate
{
public:
    virtual ~IAnalyticsDelegate() = default;

    // Further ways out for what is reported. They are called in this order.
    virtual std::vector<std::shared_ptr<AnalyticsTransmitter>> CustomTransmitters() { return {}; }

    // So much has come together from advertisements: does the social network learn of it as of a purchase?
    virtual bool ShouldReportPurchase(double /*total*/, const ImpressionData&) { return true; }
};

// Changes what an earlier version of the app has stored, before anybody reads it.
class IMigrationDelegate
{
public:
    virtual ~IMigrationDelegate() = default;
    virtual std::vector<std::function<engine::Task()>> Migrators() = 0;
};

// Quick actions on the app's icon. No phone here shows any, so nobody asks for them.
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

// The app's answers to the SDK. An app may leave any of them out.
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
