/*
 * Obtains the push token in two ways, by asking the platform service until a token is there and by
 * listening for those it raises. Both end in SetToken, which drops empty and repeated tokens
 * before it informs analytics. Without a platform service the token stays empty.
 */
#include "sdk/core/account/PushMessagingManager.h"

#include "engine/values/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/lifecycle/MainThreadDispatcher.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/values/Retry.h"

namespace sdk
{

static constexpr auto Tag = "Messaging";

void PushMessagingManager::Initialize()
{
    if (std::exchange(_isInitialized, true))
        return Log::W("FirebaseMessagingManager already initialized", Tag);
    auto service = PlatformServices::Find<IPushMessaging>();
    if (!service)
        return Log::I("There is no IPushMessaging", Tag);
    service->tokenReceived.Connect(this, [this](const std::string& token) {
        Log::I("--- On FCMToken Received: " + ToSecretString(token, 2), Tag);
        // The token is captured by value, as the lambda may run later on the main thread, when the
        // reference is no longer valid.
        SwitchToMainThreadIfNeeded([this, token] { SetToken(token); });
    });
    service->messageReceived.Connect(this, [](const KivoMap& message) {
        Log::I("--- OnMessageReceived: " + RedactSecrets(engine::ToJson(message)), Tag);
        KivoAnalytics::Instance().TransmitPushMessageReceived(message);
    });
    FetchToken();
}

engine::Task PushMessagingManager::FetchToken()
{
    constexpr float Timeout = 60; // s
    auto service = PlatformServices::Find<IPushMessaging>();
    // Also ends when the signal has delivered a token in the meantime.
    for (int retries = 0; PushToken().empty(); ++retries)
    {
        try
        {
            Log::D("Fetch FCMToken!!", Tag);
            engine::Future<std::string> token = service->FetchToken();
            // Index 0 means that the answer came before the timeout; otherwise the next round asks
            // again.
            if (co_await engine::Any(token, engine::RealSeconds(Timeout)) == 0)
                SetToken(co_await token);
            if (!PushToken().empty())
                Log::I("### FCMToken :" + ToSecretString(PushToken(), 2), Tag);
        }
        catch (const std::exception& error)
        {
            Log::D(std::string("fetchToken error! ") + error.what(), Tag);
        }
        // Timeout, error and empty answer all end up here. The wait cannot be in the handler,
        // where co_await is not allowed.
        if (PushToken().empty())
            co_await engine::RealSeconds(RetryDelay(retries + 4, 5, 600));
    }
}

void PushMessagingManager::SetToken(const std::string& token)
{
    if (!token.empty() && _token.SetIfDifferent(token))
        KivoAnalytics::Instance().TransmitPushTokenReceived(token);
}

} // namespace sdk
