#pragma once

#include <string>
#include <vector>

namespace sdk
{

struct CrashRecord;

// Where the player stands.
class IGameAttributeDelegate
{
public:
    virtual ~IGameAttributeDelegate() = default;
    virtual std::string LevelName() const = 0;
    virtual int Level() const = 0;
    virtual int BestLevel() const = 0;
};

class IAdsSpecDelegate
{
public:
    virtual ~IAdsSpecDelegate() = default;
    virtual bool BuildAdsSdk() = 0; // false: there is nothing that could show advertisements
};

class IAnalyticsDelegate
{
public:
    virtual ~IAnalyticsDelegate() = default;

    // The events that tell what an install is worth.
    virtual const std::vector<std::string>& AttributionEvents() const = 0;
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
    virtual IAdsSpecDelegate* AdsSpecDelegate() { return nullptr; }
    virtual IAnalyticsDelegate* AnalyticsDelegate() { return nullptr; }
    virtual ICrashMonitor* CrashMonitor() { return nullptr; }
};

} // namespace sdk
