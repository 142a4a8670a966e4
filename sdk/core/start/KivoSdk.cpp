/*
 * Keeps the SDK's global state in one Sdk object: the app's environment, the start time, the
 * initialized flag and the crash signal. SetAppEnv fills it once and the getters read from it.
 * CrashCaptured passes an error to the app's crash monitor, then to the log, then to the
 * subscribers of Crashes.
 */
#include "sdk/core/start/KivoSdk.h"

#include "engine/tasks/Clock.h"
#include "sdk/core/log/Secrets.h"

namespace sdk
{

namespace
{
struct Sdk
{
    AppEnv env;
    long long startedAt = 0; // Unix ms
    engine::Value<bool> initialized = false;
    engine::Signal<const CrashRecord&> crashes;
};
} // namespace

static Sdk& TheSdk()
{
    return engine::The<Sdk>();
}

void KivoSdk::SetAppEnv(AppEnv env)
{
    Sdk& sdk = TheSdk();
    // The start time doubles as the mark that an environment is stored.
    if (sdk.startedAt)
        return;
    sdk.startedAt = engine::Clock::UnixMs();
    sdk.env = std::move(env);
}

engine::Value<bool>& KivoSdk::ObservableInitialized()
{
    return TheSdk().initialized;
}
long long KivoSdk::ElapsedSinceSdkInitInMillis()
{
    // Before SetAppEnv the start time is 0, so this gives the whole Unix time.
    return engine::Clock::UnixMs() - TheSdk().startedAt;
}

const AppSpec& KivoSdk::Spec()
{
    return TheSdk().env.AppSpec;
}
const std::string& KivoSdk::AppName()
{
    return Spec().AppName;
}
const AppDetails& KivoSdk::Details()
{
    return Spec().AppDetails;
}
const sdk::Deployment& KivoSdk::Deployment()
{
    return Spec().Deployment;
}
IKivoSdkProtocol& KivoSdk::Protocol()
{
    return *TheSdk().env.Protocol;
}
KivoRoot& KivoSdk::Root()
{
    return *TheSdk().env.Root;
}

void KivoSdk::CrashCaptured(CrashRecord record)
{
    record.Message = RedactSecrets(record.Message);
    try
    {
        if (ICrashMonitor* monitor = Protocol().CrashMonitor())
            monitor->OnCrashCaptured(record);
    }
    catch (const std::exception& error)
    {
        // Only logged, as CrashCaptured would call the failing monitor again.
        Log::W("KivoSdk.RecordCrash action failed", "KivoSdk", &error);
    }
    // Replaces the original once the monitor has had it. This copy ends with the function, so
    // subscribers must not keep the pointer.
    const std::runtime_error cause(record.Cause ? RedactSecrets(record.Cause->what()) : "");
    if (record.Cause)
        record.Cause = &cause;
    Log::Write(record.Level, record.Message, record.Type, record.Cause);
    TheSdk().crashes(record);
}

engine::Signal<const CrashRecord&>& KivoSdk::Crashes()
{
    return TheSdk().crashes;
}

} // namespace sdk
