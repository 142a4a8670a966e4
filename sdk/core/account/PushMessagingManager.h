#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include <string>

namespace sdk
{

// The cloud service for push messages. A desktop has none.
class IPushMessaging
{
public:
    virtual ~IPushMessaging() = default;
    virtual engine::Later<std::string> FetchToken() = 0; // empty: not yet
    engine::Signal<std::string> tokenReceived;           // a new one
};

// Has the address at which push messages reach this install.
class PushMessagingManager : public engine::Service
{
public:
    static PushMessagingManager& Instance() { return engine::The<PushMessagingManager>(); }

    void Initialize();
    engine::Value<std::string>& ObservableToken() { return _token; } // empty: none
    const std::string& PushToken() const { return _token.Get(); }

private:
    engine::Task FetchToken();
    void Take(const std::string& token);

    bool _isInitialized = false;
    engine::Value<std::string> _token;
};

} // namespace sdk
