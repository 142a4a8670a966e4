#pragma once

#include "engine/core/Later.h"
#include "sdk/core/account/AccountDataStore.h"

namespace sdk
{

// The maker's back end. All of these throw when it fails.
class IKivoApi
{
public:
    virtual ~IKivoApi() = default;
    virtual engine::Later<KivoUser> SignInAnonymously(std::string secret) = 0;
    virtual engine::Later<std::string> RenewAuthToken(KivoUser user) = 0;
    virtual engine::Task ReportDevice(KivoUser user, DeviceInfo device) = 0;
};

// With a host, "https://..", the web service. Without one an own answer on this machine: the same player each
// time, and nothing leaves it.
std::shared_ptr<IKivoApi> MakeKivoApi(const std::string& host);

} // namespace sdk
