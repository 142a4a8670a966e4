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
    const std::exception* Cause = nullptr; // reporters get a copy with only the text, not the type
    LogLevel Level = LogLevel::Warning;
    bool ReportToCrashReporter = false;
};

// Initialization of the SDK, and global access to the app's config, which is empty before Initialize.
namespace KivoSdk
{

inline constexpr auto Version = "v26.10.3";
inline constexpr int VersionCode = 26'10'03; // the same as a number, for comparisons

// Initializes all modules in order, see sdk/core/Start.cpp. A step that fails is logged, and the next one
// still runs, so an app that waits for this always starts. Later calls only wait for the first, so packages
// and migrations must not wait for them.
engine::Task Initialize(AppEnv env);
bool SetAppEnv(AppEnv env); // first step of Initialize: stores `env`; false if there is one already

engine::Value<bool>& ObservableInitialized();
long long ElapsedSinceSdkInitInMillis();

const AppSpec& Spec();
const std::string& AppName();
const AppDetails& Details();
const sdk::Deployment& Deployment();
IKivoSdkProtocol& Protocol();
KivoRoot& Root(); // the app's packages: Root().ObtainPackage<Shop>()

void CrashCaptured(CrashRecord record);
engine::Signal<const CrashRecord&>& Crashes(); // crash reporters listen to KivoAnalytics::exceptionLogged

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
        CrashCaptured({"KivoSdk", failure, &error, LogLevel::Warning, true});
    }
}

} // namespace KivoSdk

} // namespace sdk
