#include "sdk/core/account/PushMessagingManager.h"

#include "engine/core/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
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
        return Log::I("There is no service for push messages", Tag);
    service->tokenReceived.Connect(this, [this](const std::string& token) {
        Log::I("--- On FCMToken Received: " + ToSecretString(token, 2), Tag);
        SetToken(token);
    });
    FetchToken();
}

engine::Task PushMessagingManager::FetchToken()
{
    auto service = PlatformServices::Find<IPushMessaging>();
    for (int retries = 0; PushToken().empty(); ++retries)
    {
        try
        {
            Log::D("Fetch FCMToken!!", Tag);
            SetToken(co_await service->FetchToken());
        }
        catch (const std::exception& error)
        {
            Log::D(std::string("fetchToken error! ") + error.what(), Tag);
        }
        if (PushToken().empty())
            co_await engine::RealSeconds(RetryDelay(retries + 4, 5, 600));
    }
}

void PushMessagingManager::SetToken(const std::string& token)
{
    if (!token.empty() && _token.Change(token))
        KivoAnalytics::Instance().TransmitPushTokenReceived(token);
}

} // namespace sdk
