#pragma once

#include "engine/assets/Data.h"
#include "framework/core/Names.h"
#include "sdk/core/web/HttpClient.h"
#include <map>
#include <optional>

namespace game
{

// The game's requests, each of which is logged. A server is believed when the device trusts its certificate.
class HttpKit : public Service
{
public:
    using Pairs = sdk::HttpRequest::Pairs; // are sent in their order
    using PostData = std::map<std::string, std::string>;
    using Json = std::map<std::string, JsonText>; // the members of an object

    // For all requests to come. A header that a call gives itself takes the place of the one of that name.
    void AddHeader(const std::string& key, const std::string& value);
    void RemoveHeader(const std::string& key);

    float Timeout = 30; // seconds that a Get may take. A Post has no limit

    // The answer, whatever it says; its status is 0 when there was none.
    Later<sdk::HttpResponse> Get(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Later<sdk::HttpResponse> Post(std::string url, PostData postData, Pairs headers = {});

    // The text or the bytes (GetBinary, PostBinary) of a successful answer, or none.
    Later<std::optional<std::string>> GetString(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Later<std::optional<std::string>> PostString(std::string url, PostData postData, Pairs headers = {});

    // Throws when no JSON object comes back.
    Later<Json> GetJson(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Later<Json> PostJson(std::string url, PostData postData, Pairs headers = {});

    // The member "data" travels encrypted, there and back; see CryptoAES. An answer whose "err_code" is not 0
    // is given as it came.
    Later<Json> GetJsonWithDecrypto(std::string url, Pairs queryDict = {}, Pairs headers = {});
    Later<Json> PostJsonWithDecrypto(std::string url, std::optional<PostData> postData, Pairs headers = {});

private:
    Later<sdk::HttpResponse> Send(std::string url, sdk::HttpRequest request);
    Pairs AllHeaders(const Pairs& ofCall) const;

    sdk::HttpClient _client;
    Pairs _defaultHeaders;
};

} // namespace game
