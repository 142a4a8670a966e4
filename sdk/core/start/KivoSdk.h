#pragma once

#include "engine/core/Value.h"
#include "sdk/core/start/AppSpec.h"
#include "sdk/core/start/IKivoSdkProtocol.h"
#include "sdk/core/start/KivoPackage.h"

namespace sdk
{

// The app, as it introduces itself to the SDK.
struct AppEnv
{
    sdk::AppSpec AppSpec;
    std::shared_ptr<IKivoSdkProtocol> Protocol = std::make_shared<IKivoSdkProtocol>();
    std::shared_ptr<KivoRoot> Root = std::make_shared<KivoRoot>();
};

// An error that a manager could deal with.
struct CrashRecord
{
    std::string Type; // the manager: "RemoteConfig"
    std::string Message;
    const std::exception* Cause = nullptr;
    LogLevel Level = LogLevel::Warning;
    bool ReportToCrashReporter = false;
};

// The app, as every part of the SDK sees it. Empty before the start.
namespace KivoSdk
{

inline constexpr auto Version = "v26.10.3";

// Starts all parts, in order; see sdk/core/Start.cpp. A step that fails is logged, and the next one runs all
// the same: an app that waits for its SDK always starts.
engine::Task Initialize(AppEnv env);
bool Introduce(AppEnv env); // its first step. Only the first app of a program counts: false for others

engine::Value<bool>& ObservableInitialized();
long long ElapsedSinceSdkInitInMillis();

const AppSpec& Spec();
const std::string& AppName();
const AppDetails& Details();
const sdk::Deployment& Deployment();
IKivoSdkProtocol& Protocol();

void CrashCaptured(const CrashRecord& record);
engine::Signal<const CrashRecord&>& Crashes(); // for crash reporters

} // namespace KivoSdk

} // namespace sdk
