#pragma once

#include "engine/tasks/Future.h"
#include "sdk/core/account/AccountDataStore.h"

namespace sdk
{

// Account requests to the publisher's back end. They throw on failure.
class IKivoApi
{
public:
    virtual ~IKivoApi() = default;
    virtual engine::Future<KivoUser> SignInAnonymously(std::string secret) = 0;
    virtual engine::Future<std::string> RenewToken(KivoUser user) = 0;     // KivoUser::Token
    virtual engine::Future<std::string> RenewAuthToken(KivoUser user) = 0; // KivoUser::AuthToken
    virtual engine::Task ReportDevice(KivoUser user, DeviceInfo device) = 0;
};

// Returns a client for the web service at `host`, "https://..". An empty host gives a local stub that sends
// nothing and returns the same user for the same secret.
std::shared_ptr<IKivoApi> MakeKivoApi(const std::string& host);

} // namespace sdk
