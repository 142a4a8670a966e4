#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/values/KivoValue.h"
#include <string>

namespace sdk
{

// Push notification service of the platform. Not available on desktop.
class IPushMessaging
{
public:
    virtual ~IPushMessaging() = default;
    virtual engine::Future<std::string> FetchToken() = 0; // empty: no token yet
    // Phones may raise these on any thread.
    engine::Signal<std::string> tokenReceived;      // raised with each new token
    engine::Signal<const KivoMap&> messageReceived; // raised while the app is in the foreground
};

// Fetches the push token of this install, with retries, and publishes it.
class PushMessagingManager : public engine::Service
{
public:
    static PushMessagingManager& Instance() { return engine::The<PushMessagingManager>(); }

    void Initialize();
    engine::Value<std::string>& ObservableToken() { return _token; } // empty: no token yet
    const std::string& PushToken() const { return _token.Get(); }

private:
    engine::Task FetchToken();
    void SetToken(const std::string& token);

    bool _isInitialized = false;
    engine::Value<std::string> _token;
};

} // namespace sdk
