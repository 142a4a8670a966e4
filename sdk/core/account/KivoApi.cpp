/*
 * Implements the account requests twice, over HTTP and as a local stub, and picks one by whether
 * the host is empty. The HTTP requests share Post, which adds the headers, checks the answer and
 * reads it as a KivoUser, from which each method takes what it needs. Failures reach
 * AccountManager as exceptions, and it decides whether to try again.
 */
#include "sdk/core/account/KivoApi.h"

#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/values/IdUtils.h"
#include "sdk/core/values/KivoValue.h"
#include "sdk/core/web/HttpClient.h"
#include "sdk/core/web/Url.h"

namespace sdk
{

using engine::Future;
using engine::Task;

namespace
{

struct AnonymousLoginAuthBody
{
    std::string secret;

    void Fields(auto& field) { field("secret", secret); }
};

class WebApi : public IKivoApi, public engine::Service
{
public:
    explicit WebApi(const std::string& host) : _client(host) {}

    // Parameters are passed by value because the coroutine outlives the call: a reference to a
    // caller's temporary could dangle after the first suspension.
    Future<KivoUser> SignInAnonymously(std::string secret) override
    {
        const std::string body = engine::ToJson(AnonymousLoginAuthBody{secret});
        KivoUser user = co_await Post("/auth/api/v1/tokens/provider/secret", {}, body);
        // Checked here and not in Post, since a renewal needs just one field of the answer and a
        // device report none.
        if (!user.IsValid())
            throw std::runtime_error("the response has no valid user");
        co_return user;
    }

    Future<std::string> RenewToken(KivoUser user) override
    {
        const KivoUser renewed = co_await Post("/auth/api/v1/renewals/token", user, "{}");
        // May be empty if the answer lacks the field; AccountManager::Renew treats that as a
        // failure.
        co_return renewed.Token;
    }

    Future<std::string> RenewAuthToken(KivoUser user) override
    {
        const KivoUser renewed = co_await Post("/auth/api/v1/renewals/firebase", user, "{}");
        co_return renewed.AuthToken;
    }

    Task ReportDevice(KivoUser user, DeviceInfo device) override
    {
        co_await Post("/device/api/v1/devices", user, engine::ToJson(device));
    }

private:
    // Headers and bodies contain tokens and secrets, so only metadata is logged.
    Future<KivoUser> Post(std::string path, KivoUser user, std::string body)
    {
        constexpr size_t MaxBytes = 1'000'000;
        const Deployment& deployment = KivoSdk::Deployment();
        const DeviceInfo& device = AccountDataStore::Instance().CurrentDevice;
        // The deployment gives milliseconds, the request takes seconds. The whole request may take
        // both timeouts together: 5000 and 10000 give 15 s, of which 5 s are for connecting.
        const HttpResponse response = co_await _client.SendRequest(
            {.Url = path,
             .Method = "POST",
             .Headers = {{"X-APP-ID", KivoSdk::Details().SaasAppId},
                         {"X-ACCESS-TOKEN", user.Token},
                         {"X-DEVICE-INFO", Url::Escape(device.ToXDeviceInfo())}},
             .Body = body,
             .Timeout = float(deployment.ApiConnectTimeout + deployment.ApiReceiveTimeout) / 1000,
             .ConnectTimeout = float(deployment.ApiConnectTimeout) / 1000,
             .MaxBytes = MaxBytes,
             .LogPolicy = HttpLogPolicy::MetadataOnly});
        // This parse only tests the body. An empty body passes and yields a default user, which
        // suits requests that ignore the answer.
        KivoValue json;
        if (!response.Body.empty() && !engine::FromJson(response.Body, json))
            throw std::runtime_error("the response is not JSON"); // such as the sign-in page of a hotspot
        KivoUser result;
        engine::FromJson(response.Body, result);
        co_return result;
    }

    HttpClient _client;
};

class LocalApi : public IKivoApi, public engine::Service
{
public:
    Future<KivoUser> SignInAnonymously(std::string secret) override
    {
        co_return {.Uid = IdUtils::KivoKeyUuid(secret), .Token = "local"};
    }
    // The stub's renewals return "local", not an empty text, which Renew would take for a failure.
    Future<std::string> RenewToken(KivoUser user) override { co_return user.Token; }
    Future<std::string> RenewAuthToken(KivoUser) override { co_return "local"; }
    Task ReportDevice(KivoUser, DeviceInfo) override { return {}; }
};

} // namespace

std::shared_ptr<IKivoApi> MakeKivoApi(const std::string& host)
{
    if (host.empty())
        return std::make_shared<LocalApi>();
    return std::make_shared<WebApi>(host);
}

} // namespace sdk
