#include "framework/web/HttpKit.h"
#include "engine/assets/Assets.h"
#include "framework/core/LogKit.h"
#include "framework/resources/GameSettingData.h"
#include "framework/web/CryptoAES.h"
#include "kit/Player.h"
#include "kit/WebServer.h"
#include <gtest/gtest.h>
#include <thread>

namespace game
{

using namespace std::string_literals;

struct Diary : DefaultLogger
{
    std::string text;

    void Log(const std::string& msg) override { text += msg + "\n"; }
};

struct HttpKitTest : testing::Test
{
    Player player;
    std::shared_ptr<Diary> diary = std::make_shared<Diary>();
    std::string answer; // response to every request
    std::string asked;  // path of the latest request
    WebServer server{[this](const std::string& path) {
        asked = path;
        return answer;
    }};
    HttpKit kit;

    HttpKitTest()
    {
        LogKit::SetLogger(diary);
        Assets::AddFolder("../../assets");
        GameSettingData::Setting().builtinInfo = {{"aesKey", "0123456789abcdef"},
                                                  {"aesIv", "fedcba9876543210"}};
    }
    ~HttpKitTest() override
    {
        Scene::End();
        LogKit::SetLogger(nullptr);
    }

    template <class T> std::optional<T> ResultOf(const Future<T>& answer)
    {
        player.Wait(0.1f);
        return answer.Result();
    }
    std::string BodyHeard() const { return server.lastUpload.substr(server.lastUpload.find("\r\n\r\n") + 4); }
};

TEST_F(HttpKitTest, AppendsTheQueryToTheUrl)
{
    answer = WebServer::Page("fine");
    const struct
    {
        std::string url;
        HttpKit::Pairs query;
        std::string asked;
    } cases[]{{"/p", {}, "/p"},
              {"/p", {{"b", "x y&z%20"}, {"a", "池"}}, "/p?b=x+y%26z%2520&a=%E6%B1%A0"},
              {"/p?k=v", {}, "/p?k=v"},
              {"/p?k=v", {{"a", ""}}, "/p?k=v&a="}};
    for (const auto& [url, query, expected] : cases)
    {
        EXPECT_EQ(ResultOf(kit.GetString(server.url + url, query)), std::optional<std::string>("fine"));
        EXPECT_EQ(asked, expected);
    }
    EXPECT_NE(diary->text.find("Http: Send==>" + server.url + "/p?k=v&a=\nHttp: Receive==>" + server.url +
                               "/p?k=v ,fine\n"),
              std::string::npos)
        << diary->text;
}

TEST_F(HttpKitTest, HeadersOfACallOverrideDefaults)
{
    answer = WebServer::Page("fine");
    auto heardContentType = [this](const HttpKit::Pairs& headers) {
        ResultOf(kit.Post(server.url, {{"name", "Ann"}}, headers));
        const std::string name = "\r\nContent-Type: ";
        size_t at = server.lastUpload.find(name) + name.size();
        return server.lastUpload.substr(at, server.lastUpload.find("\r\n", at) - at);
    };
    EXPECT_EQ(heardContentType({}), "application/json");
    EXPECT_EQ(BodyHeard(), R"({"name":"Ann"})");
    kit.AddHeader("Content-Type", "text/html");
    kit.AddHeader("Content-Type", "text/plain");
    EXPECT_EQ(heardContentType({}), "text/plain");
    EXPECT_EQ(heardContentType({{"content-type", "text/css"}}), "text/css");
    kit.RemoveHeader("Content-Type");
    EXPECT_EQ(heardContentType({}), "application/json");
}

TEST_F(HttpKitTest, ErrorResponsesAreLogged)
{
    answer = WebServer::Page("no such pond", "404 Not Found");
    const std::optional<sdk::HttpResponse> response = ResultOf(kit.Get(server.url));
    ASSERT_TRUE(response);
    EXPECT_EQ(response->StatusCode, 404);
    EXPECT_EQ(response->Body, "no such pond");
    EXPECT_EQ(ResultOf(kit.PostString(server.url, {})).value(), std::nullopt);
    EXPECT_NE(diary->text.find("Http: Receive==>" + server.url + " ,no such pond\n"), std::string::npos);
    EXPECT_EQ(player.Errors().size(), 2u);

    EXPECT_EQ(ResultOf(kit.Get("nowhere"))->StatusCode, 0);
    EXPECT_EQ(player.Errors().size(), 1u);
}

TEST_F(HttpKitTest, OnlyGetHasATimeout)
{
    WebServer slow([](const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return WebServer::Page("at last");
    });
    kit.Timeout = 0.1f;
    EXPECT_EQ(ResultOf(kit.Get(slow.url))->StatusCode, 0);
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_EQ(ResultOf(kit.Post(slow.url, {}))->Body, "at last");
}

TEST_F(HttpKitTest, InvalidJsonThrows)
{
    for (const char* page : {"", "[1]", "{\"a\":"})
    {
        answer = WebServer::Page(page);
        EXPECT_FALSE(ResultOf(kit.GetJson(server.url))) << page;
        EXPECT_FALSE(ResultOf(kit.PostJson(server.url, {}))) << page;
        const std::vector<std::string> errors = player.Errors();
        ASSERT_EQ(errors.size(), 2u) << page;
        EXPECT_EQ(errors[1].ends_with(": GetJson " + server.url + " failed"), !*page) << errors[1];
    }
}

TEST_F(HttpKitTest, MasksSecretsInTheLog)
{
    answer = WebServer::Page(R"({"accessToken": "frog", "name": "Ann"})", "403 Forbidden");
    const std::string url = "http://ann:frog@" + server.url.substr(7);
    kit.AddHeader("X-Api-Key", "frog");
    EXPECT_NE(ResultOf(kit.Get(url, {{"token", "frog"}}))->Body.find("frog"), std::string::npos);
    ResultOf(kit.Post(url + "?key=frog", {{"password", "frog"}, {"text", R"({"secret":"frog"})"}}));
    ResultOf(kit.GetJson(url + "?key=frog"));
    EXPECT_EQ(asked, "/?key=frog");
    EXPECT_EQ(diary->text.find("frog"), std::string::npos) << diary->text;
    EXPECT_NE(diary->text.find(R"("name": "Ann")"), std::string::npos) << diary->text;
    for (const std::string& error : player.Errors())
        EXPECT_EQ(error.find("frog"), std::string::npos) << error;
}

TEST_F(HttpKitTest, DecryptsDataOfSuccessfulResponses)
{
    const std::string data = CryptoAES::Encrypt(R"({"coins": 12})");
    const std::pair<std::string, std::string> cases[]{
        {"0", R"({"coins":12})"}, {"\"0\"", R"({"coins":12})"}, {"1", data}, {"null", data}};
    for (const auto& [code, expected] : cases)
    {
        answer = WebServer::Page("{\"err_code\": " + code + ", \"data\": \"" + data + "\", \"x\": [1]}");
        std::optional<HttpKit::Json> json = ResultOf(kit.GetJsonWithDecrypto(server.url));
        ASSERT_TRUE(json) << code;
        EXPECT_EQ((*json)["data"].text, expected) << code;
        EXPECT_EQ((*json)["x"].text, "[1]");
    }
    EXPECT_NE(diary->text.find("decrypt data: 13 bytes"), std::string::npos);
    EXPECT_EQ(diary->text.find("coins"), std::string::npos) << "the log tells what the player has";
}

TEST_F(HttpKitTest, ErrorsDontContainDecryptedData)
{
    const std::string data = CryptoAES::Encrypt(R"({"coins": 12)");
    for (const std::string& member : {R"("x": 1)"s, R"("data": "pond")"s, R"("data": ")" + data + "\""})
    {
        answer = WebServer::Page("{\"err_code\": 0, " + member + "}");
        EXPECT_FALSE(ResultOf(kit.GetJsonWithDecrypto(server.url))) << member;
        const std::vector<std::string> errors = player.Errors();
        ASSERT_EQ(errors.size(), 1u) << member;
        EXPECT_EQ(errors[0].find("coins"), std::string::npos) << errors[0];
    }
}

TEST_F(HttpKitTest, EncryptsPostData)
{
    answer = WebServer::Page("{}");
    ResultOf(kit.PostJsonWithDecrypto(server.url, {}));
    EXPECT_EQ(BodyHeard(), "{}");
    ResultOf(kit.PostJsonWithDecrypto(server.url, HttpKit::PostData{{"name", "池"}}));
    EXPECT_EQ(BodyHeard(), "{\"data\":\"" + CryptoAES::Encrypt("{\"name\":\"池\"}") + "\"}");
}

} // namespace game
