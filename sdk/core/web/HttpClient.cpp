/*
 * Sends HTTP requests with libcurl and reports the outcome to the log and to interceptors.
 * SendRequest lets the interceptors change the request, builds the full URL, has Prepare turn the
 * request into a Transfer, and awaits it. Failures from there on are gathered in one error text
 * and leave as an HttpException, after the error interceptors have seen it. What is logged depends
 * on the request's LogPolicy, and secrets are masked before text reaches the log or an exception
 * message.
 */
#include "sdk/core/web/HttpClient.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/web/Transfer.h"
#include "sdk/core/web/Url.h"
#include <algorithm>
#include <cstring>
#include <regex>
#include <strings.h>

namespace sdk
{

using engine::Format;

static constexpr auto Tag = "HttpClient";

// ---------------------------------------------------------------- logging

// The URL without query and credentials, which can be secret.
static std::string AddressOf(const HttpRequest& request)
{
    std::string address = request.Url.substr(0, request.Url.find_first_of("?#"));
    const size_t host = address.find("//"), start = host == address.npos ? 0 : host + 2;
    // Looks for "@" only before the first slash of the path, and takes the last one, so that a
    // password with "@" goes completely: "me:p@w@host/a?b" becomes "host/a".
    if (const size_t login = address.substr(0, address.find('/', start)).rfind('@'); login != address.npos)
        address.erase(start, login + 1 - start);
    return address;
}

static std::string HeadersOf(const HttpRequest& request, const std::string& title)
{
    std::string lines = request.Headers.empty() ? "" : "\n" + title;
    for (const auto& [name, value] : request.Headers)
        lines += "\n  " + name + ": " + (IsSecretName(name) ? "******" : value);
    return lines;
}

static const char* ResultOf(const HttpResponse& response)
{
    return response.IsSuccessful() ? "Success" : "Failure";
}

static constexpr auto Omitted = "\nPayload: omitted by metadata-only policy";

static void LogRequest(const HttpRequest& request)
{
    std::string payload = HeadersOf(request, "Headers:");
    if (!request.Body.empty())
        payload += "\nBody:\n  " + RedactSecrets(request.Body, MaxLoggedBody);
    Log::D("Http Request:\nURL: " + AddressOf(request) + "\nMethod: " + request.Method +
               (request.LogPolicy == HttpLogPolicy::Full ? payload : Omitted),
           Tag);
}

static void LogResponse(const HttpRequest& request, const HttpResponse& response)
{
    // Redacted before it is cut to 500, as a cut through a secret could keep it from being
    // recognized.
    std::string payload = "\nBody: " + engine::Truncate(RedactSecrets(response.Body, MaxLoggedBody), 500) +
                          HeadersOf(request, "Headers:");
    Log::D(Format("Http Response:\nURL: {0}\nStatus: {1}\nResult: {2}", AddressOf(request),
                  response.StatusCode, ResultOf(response)) +
               (request.LogPolicy == HttpLogPolicy::Full ? payload : Omitted),
           Tag);
}

static std::string Report(const HttpRequest& request, const HttpResponse& response,
                          const std::string& message)
{
    const bool isFull = request.LogPolicy == HttpLogPolicy::Full;
    std::string text =
        "HTTP错误 - " + message + "\n请求URL: " + AddressOf(request) + "\n请求方法: " + request.Method;
    text += isFull
                ? "\n请求数据: " + RedactSecrets(request.Body, MaxLoggedBody) + HeadersOf(request, "请求头:")
                : "\n请求与响应载荷: 已按 metadata-only 策略省略";
    text += Format("\n状态码: {0}\n请求结果: {1}", response.StatusCode, ResultOf(response));
    if (isFull && !response.Body.empty())
        text += "\n响应体: " + engine::Truncate(RedactSecrets(response.Body, MaxLoggedBody), 500);
    return text;
}

// The response body is kept only under the Full policy, so code that catches and logs the
// exception can't reveal a payload that the request wanted left out.
HttpException::HttpException(const HttpRequest& request, const HttpResponse& response,
                             const std::string& message)
    : std::runtime_error(Report(request, response, message)), StatusCode(response.StatusCode),
      Reason(message), ResponseBody(request.LogPolicy == HttpLogPolicy::Full ? response.Body : "")
{
}

static void LogError(const HttpRequest& request, const HttpException& exception)
{
    Log::D(Format("HttpClient << Response:\nURL: {0}\nStatus: {1}\nerror: {2}\nexception: {3}",
                  AddressOf(request), exception.StatusCode, exception.Reason, exception.what()),
           Tag);
}

// ---------------------------------------------------------------- the request

HttpClient::HttpClient(std::string baseUrl) : _baseUrl(std::move(baseUrl)) {}

static std::string FullUrl(const std::string& baseUrl, const HttpRequest& request)
{
    std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
    auto set = [&](CURLUPart part, const std::string& text, unsigned flags) {
        if (CURLUcode code = curl_url_set(url.get(), part, text.c_str(), flags))
            throw std::invalid_argument(curl_url_strerror(code));
    };
    set(CURLUPART_URL, baseUrl.empty() ? request.Url : baseUrl, 0);
    // Resolves the request's URL against the base like a link on a page: "users" turns "/api/v1"
    // into "/api/users", but "/api/v1/" into "/api/v1/users". An absolute URL replaces the base.
    if (!request.Url.empty()) // for "", some versions of libcurl cut the last part of the base URL
        set(CURLUPART_URL, request.Url, 0);
    // Name and value are escaped here, not by libcurl, so that the "=" between them stays. The
    // flag adds the pair to a query that the URL already has.
    for (const auto& [name, value] : request.QueryParams)
        set(CURLUPART_QUERY, Url::Escape(name) + "=" + Url::Escape(value), CURLU_APPENDQUERY);
    char* text = nullptr;
    curl_url_get(url.get(), CURLUPART_URL, &text, 0);
    // The returned string is a copy, made before the temporary pointer frees libcurl's text.
    return std::unique_ptr<char, void (*)(void*)>(text, curl_free).get();
}

// Returns the name of the first header that another host must not get, or "". IsSecretName also recognizes
// "apikey" or "X-AuthCode", but takes some harmless names for secrets.
static std::string HeaderWithCredentials(const HttpRequest& request)
{
    // Only the harmless part of a name is removed and the rest is still tested: "X-Author-Token"
    // is checked as "X--Token". The lookahead keeps "Authorization" whole.
    static const std::regex harmless("idempotency-key|author(?!i[sz])|keyword|keyboard", std::regex::icase);
    for (const auto& [name, value] : request.Headers)
        if (IsSecretName(std::regex_replace(name, harmless, "")))
            return name;
    return "";
}

static void SetMethodAndBody(Transfer& transfer, const HttpRequest& request)
{
    // Methods other than GET send a body even if it is empty, with length 0. A GET sends one only
    // if there is something in it.
    const bool sendsBody = request.Method != "GET" || !request.Body.empty();
    if (sendsBody)
    {
        // The size must be set before the data: libcurl copies the body in the next call, and
        // without a size it would stop at the first zero byte.
        transfer.Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.Body.size()));
        transfer.Set(CURLOPT_COPYPOSTFIELDS, request.Body.data());
    }
    // Setting a body makes libcurl use POST, so other methods have to be named, including a GET
    // with a body.
    if (request.Method != (sendsBody ? "POST" : "GET"))
        transfer.Set(CURLOPT_CUSTOMREQUEST, CheckSingleLine(request.Method).c_str());
}

static void SetHeaders(Transfer& transfer, const HttpRequest& request)
{
    std::vector<std::string> headers;
    if (request.Body.empty())
        headers.push_back("Content-Type:"); // for libcurl: don't add one
    for (const auto& [name, value] : request.Headers)
    {
        // For libcurl, "Name;" is a header with an empty value.
        const std::string end = value.empty() ? ";" : ": " + CheckSingleLine(value);
        // A line break inside a name or value would start another header, hence the checks.
        headers.push_back(CheckSingleLine(name) + end);
    }
    transfer.SetLines(CURLOPT_HTTPHEADER, headers);
    // A redirect could lead to another host.
    transfer.Set(CURLOPT_FOLLOWLOCATION, long(HeaderWithCredentials(request).empty()));
}

static std::shared_ptr<Transfer> Prepare(const HttpRequest& request, const std::string& url)
{
    auto transfer = std::make_shared<Transfer>(request.Timeout, request.MaxBytes);
    transfer->SetWebUrl(url);
    if (request.ConnectTimeout > 0)
        transfer->Set(CURLOPT_CONNECTTIMEOUT_MS, long(request.ConnectTimeout * 1000));
    // In a headless run, frames wait for the response: without a limit, a silent server would block the run.
    const bool isLimited = request.Timeout > 0 || request.IdleTimeout > 0;
    // After this many seconds below the speed limit libcurl gives up; 0 turns that off. If frames
    // wait, a request without limits gets 30, while one with Timeout 20 and IdleTimeout 0 keeps 0,
    // since Timeout ends it.
    const long idleTimeout = engine::FramesWait() && !isLimited ? 30 : long(request.IdleTimeout);
    transfer->Set(CURLOPT_LOW_SPEED_TIME, idleTimeout);
    transfer->Set(CURLOPT_LOW_SPEED_LIMIT, 1L); // bytes per second
    SetMethodAndBody(*transfer, request);
    SetHeaders(*transfer, request);
    // Matters only if SetHeaders has allowed redirects.
    transfer->Set(CURLOPT_MAXREDIRS, long(request.RedirectLimit));
    // libcurl also unpacks the response, so the body arrives as plain data.
    if (request.AcceptsCompression)
        transfer->Set(CURLOPT_ACCEPT_ENCODING, "gzip, deflate");
    return transfer;
}

// Calls `call` with each interceptor. They are copied, as an interceptor may change the client's list.
static void Intercept(std::vector<HttpInterceptor> interceptors, const char* kind,
                      const std::function<void(const HttpInterceptor&)>& call)
{
    // The try is inside the loop, so an interceptor that throws is logged and the next one still
    // runs. Each phase of a request copies the list anew: an interceptor that is added during the
    // transfer can see the response without having seen the request.
    for (size_t i = 0; i < interceptors.size(); ++i)
        try
        {
            call(interceptors[i]);
        }
        catch (const std::exception& error)
        {
            Log::E(Format("Error in {0} interceptor {1}: {2}", kind, i + 1, error.what()), Tag);
        }
}

// Leaves one pair of each name, with the last value. `compare` is strcmp or strcasecmp.
static HttpRequest::Pairs WithoutDuplicates(const HttpRequest::Pairs& pairs,
                                            int (*compare)(const char*, const char*))
{
    HttpRequest::Pairs unique;
    for (const auto& [name, value] : pairs)
    {
        auto isSame = [&](const auto& other) { return !compare(other.first.c_str(), name.c_str()); };
        // A repeated name keeps its first position but takes the later value: a=1, b=2, a=3
        // becomes a=3, b=2.
        if (auto known = std::ranges::find_if(unique, isSame); known != unique.end())
            known->second = value;
        else
            unique.emplace_back(name, value);
    }
    return unique;
}

// Adds the default for a body. A later header of this name replaces it.
static void AddContentType(HttpRequest& request)
{
    if (!request.Body.empty())
        request.Headers.emplace(request.Headers.begin(), "Content-Type", "application/json");
}

// The client must outlive the returned future, as its interceptor list is read again after the
// transfer.
engine::Future<HttpResponse> HttpClient::SendRequest(HttpRequest request)
{
    AddContentType(request);
    // Runs before the URL is built and MockResponse is tested, so an interceptor can redirect the
    // request or answer it itself. Each one gets the request as the one before it returned it.
    Intercept(Interceptors, "request", [&](const auto& it) { request = it.OnRequest(request); });
    // This can add a second default, which WithoutDuplicates merges below. Both defaults stand in
    // front, so a caller's "text/plain" comes last and wins.
    AddContentType(request); // an interceptor may have added the body
    // Query names differ by case, header names don't.
    request.QueryParams = WithoutDuplicates(request.QueryParams, strcmp);
    request.Headers = WithoutDuplicates(request.Headers, strcasecmp);
    HttpResponse response;
    std::string error;
    try
    {
        // A mocked request needs no valid URL, so its URL isn't resolved.
        const std::string url = request.MockResponse ? request.Url : FullUrl(_baseUrl, request);
        // From here on the request, as logs and error interceptors see it, has the resolved URL
        // without its query. The transfer uses `url`, which still has it.
        request.Url = url.substr(0, url.find('?'));
        LogRequest(request);
        if (request.MockResponse)
            response = *request.MockResponse;
        else
        {
            std::shared_ptr<Transfer> transfer = Prepare(request, url);
            // Ends the transfer when this block is left early, for example by an exception.
            engine::Finally stop([transfer] { transfer->Stop(); });
            co_await Perform(transfer);
            response = {transfer->Status(), transfer->Received()};
        }
        // The response is kept, so that the exception can report its status and body.
        if (!response.IsSuccessful())
            error = Format("the server answered {0}", response.StatusCode);
        // Explains a status such as 302, which remains as the final answer because SetHeaders
        // turned redirects off for this header.
        const std::string header = HeaderWithCredentials(request);
        if (response.StatusCode / 100 == 3 && !header.empty())
            error += "; requests with the header " + header + " don't follow redirects";
    }
    catch (const std::invalid_argument& failure) // the request is invalid and wasn't sent
    {
        error = std::string("Request failed: ") + failure.what();
    }
    catch (const std::exception& failure)
    {
        error = failure.what();
    }
    if (error.empty())
    {
        LogResponse(request, response);
        // Logged first, so the log shows what the server sent and not what interceptors made of
        // it. Their result is returned without another look at its status.
        Intercept(Interceptors, "response", [&](const auto& it) { response = it.OnResponse(response); });
        co_return response;
    }
    HttpException exception(request, response, error);
    LogError(request, exception);
    // Interceptors can only observe the error: it is thrown afterwards in any case.
    Intercept(Interceptors, "error", [&](const auto& it) { it.OnError(request, exception); });
    throw exception;
}

} // namespace sdk
