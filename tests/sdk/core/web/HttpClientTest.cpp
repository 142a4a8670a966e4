#include "sdk/core/web/HttpClient.h"

#include "TestServer.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "kit/WebServer.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/web/Url.h"
#include <chrono>
#include <future>
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

using engine::WebServer;

struct Outcome
{
    HttpResponse response;
    int errorStatus = -1;
    std::string error, errorBody;
};

engine::Future<Outcome> Ask(engine::Ref<HttpClient> client, HttpRequest request)
{
    try
    {
        co_return Outcome{.response = co_await client->SendRequest(request)};
    }
    catch (const HttpException& error)
    {
        co_return Outcome{
            .errorStatus = error.StatusCode, .error = error.what(), .errorBody = error.ResponseBody};
    }
}

struct HttpClientTest : testing::Test
{
    engine::Player player;
    HttpClient client;

    HttpClientTest() { Log::SetRuntimeLevel(LogLevel::Debug); }
    ~HttpClientTest() { engine::Scene::End(); }

    Outcome Send(const HttpRequest& request)
    {
        engine::Future<Outcome> outcome = Ask(client, request);
        player.Wait(0.1f);
        EXPECT_TRUE(outcome.Done());
        return outcome.Result().value_or(Outcome{});
    }

    static std::string Logged()
    {
        std::string messages;
        for (const LogRecord& record : Log::DumpRecords("HttpClient"))
            messages += record.message + "\n";
        return messages;
    }
};

TEST_F(HttpClientTest, SendsTheRequestAndLogsItWithoutSecrets)
{
    std::string heard;
    TestServer server([&](int connection) {
        while (!heard.ends_with("{\"a\":\"池\",\"token\":\"t1\"}"))
            heard += Receive(connection);
        SendText(connection, WebServer::Page("{\"key\":\"t2\"}"));
    });
    HttpClient back("http://me:pass@127.0.0.1" + server.port + "/v1/");
    back.Interceptors.push_back({.OnRequest = [](HttpRequest request) -> HttpRequest {
        request.Method = "DELETE";
        throw std::runtime_error("no such device");
    }});
    back.Interceptors.push_back({.OnRequest = [](HttpRequest request) {
        request.Headers.emplace_back("X-Access-Token", "t0ken");
        return request;
    }});
    engine::Future<Outcome> outcome = Ask(back, {.Url = "p?k=v",
                                                 .Method = "POST",
                                                 .QueryParams = {{"a", "0"}, {"b", "x y&"}, {"a", "1"}},
                                                 .Headers = {{"x-access-token", "old"}},
                                                 .Body = "{\"a\":\"池\",\"token\":\"t1\"}"});
    player.Wait(0.1f);
    server.End();
    ASSERT_TRUE(outcome.Done());
    EXPECT_EQ(outcome.Result()->response.StatusCode, 200) << outcome.Result()->error;
    EXPECT_EQ(outcome.Result()->response.Body, "{\"key\":\"t2\"}");
    EXPECT_TRUE(heard.starts_with("POST /v1/p?k=v&a=1&b=x%20y%26 HTTP/1.1\r\n")) << heard;
    for (const char* header : {"\r\nContent-Type: application/json\r\n", "\r\nx-access-token: t0ken\r\n"})
        EXPECT_NE(heard.find(header), std::string::npos) << heard;

    const std::string address = "URL: http://127.0.0.1" + server.port + "/v1/p\n";
    const std::string headers = "  Content-Type: application/json\n  x-access-token: ******\n";
    EXPECT_EQ(Logged(), "Error in request interceptor 1: no such device\n"
                        "Http Request:\n" +
                            address + "Method: POST\nHeaders:\n" + headers +
                            "Body:\n  {\"a\":\"池\",\"token\":\"***\"}\n"
                            "Http Response:\n" +
                            address + "Status: 200\nResult: Success\nBody: {\"key\":\"***\"}\nHeaders:\n" +
                            headers);
    EXPECT_EQ(player.Errors().size(), 1u); // logged by the interceptor
}

TEST_F(HttpClientTest, RequestWithoutUrlGoesToTheBaseUrl)
{
    WebServer server([](const std::string& path) { return WebServer::Page(path); });
    HttpClient reports(server.url + "/v1/report?a=1");
    engine::Future<Outcome> outcome = Ask(reports, {.QueryParams = {{"b", "2"}}});
    player.Wait(0.1f);
    EXPECT_EQ(outcome.Result()->response.Body, "/v1/report?a=1&b=2");
}

TEST_F(HttpClientTest, InterceptorsSeeResponsesAndErrors)
{
    std::string seen;
    client.Interceptors.push_back({.OnResponse =
                                       [](HttpResponse response) {
                                           response.Body += "!";
                                           return response;
                                       },
                                   .OnError =
                                       [&](const HttpRequest& request, const HttpException& error) {
                                           seen = request.Method + engine::ToText(error.StatusCode);
                                       }});
    EXPECT_EQ(Send({.Url = "/lily", .MockResponse = {{200, "a lily"}}}).response.Body, "a lily!");
    EXPECT_EQ(seen, "");
    EXPECT_EQ(Send({.Url = "http://pond.example", .MockResponse = {{503, ""}}}).errorStatus, 503);
    EXPECT_EQ(seen, "GET503");
}

TEST_F(HttpClientTest, InterceptorCanRemoveItself)
{
    client.Interceptors.push_back({.OnRequest = [&, body = std::string(100, 'x')](HttpRequest request) {
        client.Interceptors.clear();
        request.MockResponse = {{200, body}};
        return request;
    }});
    EXPECT_EQ(Send({.Url = "http://pond.example"}).response.Body, std::string(100, 'x'));
}

TEST_F(HttpClientTest, ErrorReportsRequestAndResponse)
{
    std::string body;
    for (int i = 0; i < 600; ++i)
        body += "池";
    TestServer server(
        [&](int connection) {
            Receive(connection);
            SendText(connection, WebServer::Page(body, "404 Not Found"));
        },
        2);
    HttpRequest request{.Url = "http://127.0.0.1" + server.port + "/p?key=s3cret",
                        .Headers = {{"authorization", "s3cret"}}};
    Outcome full = Send(request);
    EXPECT_EQ(full.errorStatus, 404);
    EXPECT_EQ(full.errorBody, body);
    EXPECT_EQ(full.error, "HTTP错误 - the server answered 404\n请求URL: http://127.0.0.1" + server.port +
                              "/p\n请求方法: GET\n请求数据: \n请求头:\n  authorization: ******\n"
                              "状态码: 404\n请求结果: Failure\n响应体: " +
                              body.substr(0, 1500) + "...");

    request.LogPolicy = HttpLogPolicy::MetadataOnly;
    Outcome brief = Send(request);
    EXPECT_EQ(brief.errorBody, "");
    EXPECT_EQ(brief.error, "HTTP错误 - the server answered 404\n请求URL: http://127.0.0.1" + server.port +
                               "/p\n请求方法: GET\n请求与响应载荷: 已按 metadata-only 策略省略\n"
                               "状态码: 404\n请求结果: Failure");
    EXPECT_EQ(Logged().find("s3cret"), std::string::npos);
}

TEST_F(HttpClientTest, FailuresHaveAReason)
{
    engine::TemporaryFolder folder;
    Owned<SSL_CTX> tlsContext = MakeTlsContext(folder.path + "/ca.pem");
    int received = 0; // bytes sent to a server with an untrusted certificate
    TestServer fake([&](int connection) {
        Owned<SSL> tls(SSL_new(tlsContext.get()), SSL_free);
        SSL_set_fd(tls.get(), connection);
        char text[100];
        received = SSL_accept(tls.get()) == 1 ? std::max(0, SSL_read(tls.get(), text, sizeof text)) : 0;
    });
    TestServer silent(
        [](int connection) {
            while (!Receive(connection).empty())
                ;
        },
        2);
    WebServer circle(
        [](const std::string&) { return WebServer::Page("", "302 Found", "Location: /again\r\n"); });
    const std::pair<HttpRequest, std::string> cases[]{
        {{.Url = "https://localhost" + fake.port}, "SSL peer certificate or SSH remote key was not OK"},
        {{.Url = "http://127.0.0.1" + silent.port, .Timeout = 0.2f}, "Timeout was reached"},
        {{.Url = "http://127.0.0.1" + silent.port, .IdleTimeout = 1}, "Timeout was reached"},
        {{.Url = "http://127.0.0.1:1//" + std::string(80'000, 'a')}, "Couldn't connect to server"},
        {{.Url = circle.url, .RedirectLimit = 3}, "Number of redirects hit maximum amount"},
        {{.Url = "file:///etc/hostname"}, "Unsupported protocol"},
        {{.Url = "no address"}, "Request failed: "},
        {{.Url = "http://127.0.0.1:1", .Headers = {{"a", "b\r\nc: d"}}},
         "Request failed: a text that must be a single line has control characters"}};
    for (const auto& [request, why] : cases)
    {
        Outcome outcome = Send(request);
        EXPECT_EQ(outcome.errorStatus, 0) << request.Url;
        EXPECT_TRUE(outcome.error.starts_with("HTTP错误 - " + why)) << outcome.error;
    }
    fake.End();
    EXPECT_EQ(received, 0);
    EXPECT_EQ(circle.requests, 4);
}

TEST_F(HttpClientTest, CredentialsAreNotRedirected)
{
    WebServer other([](const std::string&) { return WebServer::Page("here"); });
    WebServer moved([&](const std::string&) {
        return WebServer::Page("", "307 Temporary Redirect", "Location: " + other.url + "/\r\n");
    });
    for (const char* name :
         {"Authorization", "X-ACCESS-TOKEN", "Cookie", "X-Api-Key", "apikey", "X-AuthCode"})
    {
        const auto outcome = Send({.Url = moved.url, .Headers = {{name, "t0ken"}}});
        EXPECT_EQ(outcome.errorStatus, 307) << name;
        const std::string reason = "with the header " + std::string(name) + " don't follow redirects";
        EXPECT_NE(outcome.error.find(reason), std::string::npos) << outcome.error;
    }
    EXPECT_EQ(other.requests, 0);
    for (const char* name : {"Idempotency-Key", "X-Author", "Accept"})
        EXPECT_EQ(Send({.Url = moved.url, .Headers = {{name, "1"}}}).response.Body, "here") << name;
}

TEST_F(HttpClientTest, OnlyABodyHasAContentType)
{
    std::string heard;
    TestServer server(
        [&](int connection) {
            heard = Receive(connection);
            SendText(connection, WebServer::Page(""));
        },
        4);
    auto contentType = [&](HttpRequest request) {
        request.Url = "http://127.0.0.1" + server.port;
        request.Method = "POST";
        Send(request);
        const size_t start = heard.find("Content-Type: ");
        return start == heard.npos ? "" : heard.substr(start + 14, heard.find('\r', start) - start - 14);
    };
    EXPECT_EQ(contentType({}), "");
    EXPECT_EQ(contentType({.Headers = {{"Content-Type", "text/plain"}}}), "text/plain");
    client.Interceptors.push_back({.OnRequest = [](HttpRequest request) {
        request.Body = "{}";
        return request;
    }});
    EXPECT_EQ(contentType({}), "application/json");
    EXPECT_EQ(contentType({.Headers = {{"Content-Type", "text/plain"}}}), "text/plain");
}

TEST_F(HttpClientTest, StopAbortsTheTransfer)
{
    int sent = 0;
    TestServer endless([&](int connection) {
        Receive(connection);
        for (std::string part = "HTTP/1.1 200 OK\r\n\r\n"; sent < 1000 && SendText(connection, part); ++sent)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    });
    client.SendRequest({.Url = "http://127.0.0.1" + endless.port}).Stop();
    endless.End();
    EXPECT_LT(sent, 1000);
    player.Wait(0.1f); // without an error
}

TEST_F(HttpClientTest, SilentServersBlockNeitherWorkersNorTheEnd)
{
    constexpr int Requests = 8; // more than there are worker threads
    TestServer silent(
        [](int connection) {
            while (!Receive(connection).empty())
                ;
        },
        Requests);
    engine::SetFramesWaitForWorkers(false); // frames don't wait, as in a window
    for (int i = 0; i < Requests; ++i)
        Ask(client, {.Url = "http://127.0.0.1" + silent.port});
    std::promise<bool> loaded;
    engine::RunOnWorker([&] {
        loaded.set_value(true);
        return true;
    });
    EXPECT_EQ(loaded.get_future().wait_for(std::chrono::seconds(60)), std::future_status::ready);
    auto asked = std::chrono::steady_clock::now();
    player.Wait(0.1f);
    engine::Scene::End();
    EXPECT_LT(std::chrono::steady_clock::now() - asked, std::chrono::seconds(20));
}

TEST(UrlTest, EscapesReservedCharacters)
{
    EXPECT_EQ(Url::Escape(""), "");
    EXPECT_EQ(Url::Escape("Az09-_.~"), "Az09-_.~");
    EXPECT_EQ(Url::Escape("a b+c&d=\n池"), "a%20b%2Bc%26d%3D%0A%E6%B1%A0");
}

} // namespace
} // namespace sdk
