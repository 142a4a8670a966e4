#pragma once

#include "engine/tasks/Value.h"
#include "sdk/core/start/AppSpec.h"
#include "sdk/core/start/IKivoSdkProtocol.h"
#include "sdk/core/start/KivoPackage.h"

namespace sdk
{

// What the app passes to KivoSdk::Initialize.
struct AppEnv
{
    sdk::AppSpec AppSpec;
    std::shared_ptr<IKivoSdkProtocol> Protocol = std::make_shared<IKivoSdkProtocol>();
    std::shared_ptr<KivoRoot> Root = std::make_shared<KivoRoot>();
};

// An error that the SDK has handled, for crash reporters and the log. Secrets in its texts are masked.
struct CrashRecord
{
    std::string Type; // the module that reports it: "RemoteConfig"
    std::string Message;
    const std::exception* Cause = nullptr; // only ICrashMonitor gets the original, whose text isn't masked
    LogLevel Level = LogLevel::Warning;
    bool ReportToCrashReporter = false;
};

// Initialization of the SDK, and global access to the app's config, which is empty before Initialize.
namespace KivoSdk
{

inline constexpr auto Version = "v26.10.3";
inline constexpr int VersionCode = 26'10'03; // the same as a number, for comparisons

// Initializes all modules in order, see sdk/core/Start.cpp. Throws if a module or a package of the app fails:
// then those after it aren't initialized. Another call tries again, beginning with the one that has failed.
// Calls meanwhile wait for the same result, so packages and migrations must not wait for them. Only the first
// `env` is used.
engine::Task Initialize(AppEnv env);
void SetAppEnv(AppEnv env); // first step of Initialize: stores `env`, unless there is one already

engine::Value<bool>& ObservableInitialized(); // true once Initialize has succeeded
long long ElapsedSinceSdkInitInMillis();

const AppSpec& Spec();
const std::string& AppName();
const AppDetails& Details();
const sdk::Deployment& Deployment();
IKivoSdkProtocol& Protocol();
KivoRoot& Root(); // the app's packages: Root().ObtainPackage<Shop>()

// Connects to the desktop tool at each start. Set by RegisterDebugTools, as this folder can't use sdk/debug.
inline engine::Task (*InitWebsocket)() = nullptr;

void CrashCaptured(CrashRecord record);
// Each record, with secrets masked. For crash reporters there is KivoAnalytics::exceptionLogged.
engine::Signal<const CrashRecord&>& Crashes();

// Calls `use` with a delegate of the app, if there is one. Exceptions are only reported, with `failure` as
// message: an error of the app must not stop the SDK.
//     KivoSdk::UseDelegate(&IKivoSdkProtocol::AdsSpecDelegate, "BuildAdsSdk failed",
//                          [&](IAdsSpecDelegate& app) { ads = app.BuildAdsSdk(); });
template <class Delegate, class Action>
void UseDelegate(Delegate* (IKivoSdkProtocol::*getter)(), const char* failure, Action use)
{
    try
    {
        if (Delegate* app = (Protocol().*getter)())
            use(*app);
    }
    catch (const std::exception& error)
    {
        CrashCaptured(
            {.Type = "KivoSdk", .Message = failure, .Cause = &error, .ReportToCrashReporter = true});
    }
}

} // namespace KivoSdk

} // namespace sdk
