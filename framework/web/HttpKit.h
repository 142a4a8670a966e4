#pragma once

#include "engine/assets/Data.h"
#include "framework/core/UsingEngine.h"
#include "sdk/core/web/HttpClient.h"
#include <map>
#include <optional>

namespace game
{

// HTTP client of the game. Logs all requests and responses. HTTPS certificates are verified against the
// device's trust store.
class HttpKit : public Service
{
public:
    using Pairs = sdk::HttpRequest::Pairs; // sent in this order
    using PostData = std::map<std::string, std::string>;
    using Json = std::map<std::string, JsonText>; // members of the top-level JSON object

    // Default headers of all later requests. Headers passed to a call override defaults of the same name.
    void AddHeader(const std::string& key, const std::string& value);
    void RemoveHeader(const std::string& key);

    float Timeout = 30; // seconds, for Get only: Post has no timeout

    // Return the response whatever its status; StatusCode is 0 if there was none, as without a network.
    Future<sdk::HttpResponse> Get(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Future<sdk::HttpResponse> Post(std::string url, PostData postData, Pairs headers = {});

    // Return the body, text or binary, of a successful response (status 200 to 299), otherwise nullopt.
    Future<std::optional<std::string>> GetString(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Future<std::optional<std::string>> PostString(std::string url, PostData postData, Pairs headers = {});

    // Throw if the request fails or the response is no JSON object.
    Future<Json> GetJson(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Future<Json> PostJson(std::string url, PostData postData, Pairs headers = {});

    // Like GetJson and PostJson, but "data" is encrypted in requests and decrypted in responses, see
    // CryptoAES. A response whose "err_code" is not 0 is returned unchanged.
    Future<Json> GetJsonWithDecrypto(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Future<Json> PostJsonWithDecrypto(std::string url, std::optional<PostData> postData, Pairs headers = {});

private:
    Future<sdk::HttpResponse> Send(std::string url, sdk::HttpRequest request);
    Pairs AllHeaders(const Pairs& ofCall) const;

    sdk::HttpClient _client;
    Pairs _defaultHeaders;
};

} // namespace game
