/*
 * Sends GET and POST requests and turns the answers into text or JSON, in layers. Get and Post
 * build a request with the merged headers and hand it to Send, which turns an HttpException into a
 * response. GetString and PostString keep the body of a successful response, GetJson and PostJson
 * parse it, and the WithDecrypto variants also run "data" through CryptoAES. Up to the string
 * layer an HTTP failure is a return value, from the JSON layer on it is an exception. The default
 * headers are shared by all calls.
 */
#include "framework/web/HttpKit.h"

#include "framework/utility/Json.h"
#include "framework/web/CryptoAES.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/web/Url.h"
#include <regex>
#include <strings.h>

namespace game
{

// ---------------------------------------------------------------- headers

void HttpKit::AddHeader(const std::string& key, const std::string& value)
{
    // Removing first keeps each name once in the defaults, whatever its case: "token" replaces
    // "Token".
    RemoveHeader(key);
    _defaultHeaders.emplace_back(key, value);
}

void HttpKit::RemoveHeader(const std::string& key)
{
    std::erase_if(_defaultHeaders,
                  [&](const auto& header) { return !strcasecmp(header.first.c_str(), key.c_str()); });
}

HttpKit::Pairs HttpKit::AllHeaders(const Pairs& ofCall) const
{
    // Equal names are not merged here: the defaults follow the content type, and the headers of
    // the call come last.
    Pairs all{{"Content-type", "application/json"}};
    all.insert(all.end(), _defaultHeaders.begin(), _defaultHeaders.end());
    all.insert(all.end(), ofCall.begin(), ofCall.end());
    return all;
}

// ---------------------------------------------------------------- requests

// Escapes like an HTML form (application/x-www-form-urlencoded), with '+' for a space.
static std::string Escape(const std::string& text)
{
    return std::regex_replace(sdk::Url::Escape(text), std::regex("%20"), "+");
}

static std::string UrlAppendParams(std::string url, const HttpKit::Pairs& queryDict)
{
    // A URL that already has a query continues with '&'. From "a?x=1", adding y=2 and z=3 gives
    // "a?x=1&y=2&z=3"; without parameters the URL stays as it is.
    char joint = url.find('?') == url.npos ? '?' : '&';
    for (const auto& [key, value] : queryDict)
        url += std::exchange(joint, '&') + Escape(key) + "=" + Escape(value);
    return url;
}

// `url` is only for the log, as `request` has been moved away by then. Both are taken by value
// because the coroutine may still run when the caller's arguments are gone.
Future<sdk::HttpResponse> HttpKit::Send(std::string url, sdk::HttpRequest request)
{
    sdk::HttpResponse response;
    try
    {
        response = co_await _client.SendRequest(std::move(request));
    }
    catch (const sdk::HttpException& error)
    {
        LogKit::E(error.what());
        response = {error.StatusCode, error.ResponseBody};
    }
    LogKit::I("Http: Receive==>" + url + " ," + sdk::RedactSecrets(response.Body, sdk::MaxLoggedBody));
    co_return response;
}

Future<sdk::HttpResponse> HttpKit::Get(std::string url, Pairs queryDict, Pairs headers)
{
    const std::string uri = UrlAppendParams(url, queryDict);
    LogKit::I("Http: Send==>" + uri);
    return Send(url, {.Url = uri, .Headers = AllHeaders(headers), .Timeout = Timeout});
}

Future<sdk::HttpResponse> HttpKit::Post(std::string url, PostData postData, Pairs headers)
{
    const std::string body = Utility::Json::Serialize(postData);
    LogKit::I("Http: Send==>" + url + " ," + sdk::RedactSecrets(body, sdk::MaxLoggedBody));
    return Send(url,
                {.Url = url, .Method = "POST", .Headers = AllHeaders(headers), .Body = body, .Timeout = 0});
}

// ---------------------------------------------------------------- responses

static std::optional<std::string> TextOf(const sdk::HttpResponse& response)
{
    return response.IsSuccessful() ? std::optional(response.Body) : std::nullopt;
}

// Callers may log its exceptions, so secrets in the URL are masked.
static HttpKit::Json JsonIn(const std::string& url, const std::optional<std::string>& text)
{
    const std::string address = sdk::RedactSecrets(url);
    // A failed request, which has no text, and a successful one with an empty body end in the same
    // exception.
    if (text.value_or("").empty())
        throw std::runtime_error("GetJson " + address + " failed");
    HttpKit::Json json;
    if (!FromJson(*text, json))
        throw std::runtime_error("the answer from " + address + " is no JSON object");
    return json;
}

static HttpKit::Json Decrypted(HttpKit::Json answer)
{
    // Errors leave here before Decrypt, which would throw if "data" is empty or no valid
    // ciphertext.
    if (answer["err_code"].text != "0")
        return answer;
    // `plain` may hold all of the player's data, so it is neither logged nor part of an exception text.
    const std::string plain = CryptoAES::Decrypt(answer["data"].text);
    LogKit::I("decrypt data: " + ToText(plain.size()) + " bytes");
    // The plain JSON takes the place of the ciphertext, so callers read "data" as in an
    // unencrypted answer.
    if (!FromJson(plain, answer["data"]))
        throw std::runtime_error("the decrypted data is no JSON");
    return answer;
}

Future<std::optional<std::string>> HttpKit::GetString(std::string url, Pairs queryDict, Pairs headers)
{
    co_return TextOf(co_await Get(url, queryDict, headers));
}
Future<std::optional<std::string>> HttpKit::PostString(std::string url, PostData postData, Pairs headers)
{
    co_return TextOf(co_await Post(url, postData, headers));
}

Future<HttpKit::Json> HttpKit::GetJson(std::string url, Pairs queryDict, Pairs headers)
{
    co_return JsonIn(url, co_await GetString(url, queryDict, headers));
}
Future<HttpKit::Json> HttpKit::PostJson(std::string url, PostData postData, Pairs headers)
{
    co_return JsonIn(url, co_await PostString(url, postData, headers));
}

Future<HttpKit::Json> HttpKit::GetJsonWithDecrypto(std::string url, Pairs queryDict, Pairs headers)
{
    co_return Decrypted(co_await GetJson(url, queryDict, headers));
}
Future<HttpKit::Json> HttpKit::PostJsonWithDecrypto(std::string url, std::optional<PostData> postData,
                                                    Pairs headers)
{
    // Without `postData` the request has no "data" member, while an empty map is still encrypted
    // and sent as one.
    PostData encrypted;
    if (postData)
        encrypted["data"] = CryptoAES::Encrypt(Utility::Json::Serialize(*postData));
    co_return Decrypted(co_await PostJson(url, encrypted, headers));
}

} // namespace game
