#include "framework/utility/Secrets.h"
#include "framework/core/LogKit.h"
#include <gtest/gtest.h>

namespace game
{
namespace
{

TEST(SecretsTest, OnlyWhatIsSecretIsLeftOut)
{
    const std::pair<std::string, std::string> cases[]{
        {"Send==>https://ann:frog@pond.example/a@b?x=1&access_token=frog&y=2#z, code=1",
         "Send==>https://***@pond.example/a@b?x=1&access_token=***&y=2#z, code=1"},
        {"url=https://pond.example/?apiKey=frog, code=1", "url=https://pond.example/?apiKey=***, code=1"},
        {R"({"coins": 12, "userToken" : "fr\"og\\", "PASSWORD":12345, "name":"Ann"})",
         R"({"coins": 12, "userToken" : "***", "PASSWORD":***, "name":"Ann"})"},
        {R"({"keys":["a]", {"b":"frog"}],"x":[1]})", R"({"keys":***,"x":[1]})"},
        {R"({"data":"{\"secret\":\"fr\\\"og\",\"x\":\"y\"}"})",
         R"({"data":"{\"secret\":\"***\",\"x\":\"y\"}"})"},
        {R"({"data":"{\"secret\":\"frog)", R"({"data":"{\"secret\":\"***)"},
        {"Headers:\n  X-Api-Key: frog\n  Accept: text", "Headers:\n  X-Api-Key: ***\n  Accept: text"},
        {"sent authorization: Bearer frog\r\nnext", "sent authorization: ***\r\nnext"},
    };
    for (const auto& [text, told] : cases)
        EXPECT_EQ(WithoutSecrets(text), told);
    for (const std::string text : {"", ":", "=", "?=", "\":", "\"key\":", "\"key\":\\", "://", "token=",
                                   "key:economy_config value:{\"a\": 1}", "cacheKey=remote:12, path=/a",
                                   "Authorization 不存在", "token 失效或过期，重新获取token", "12:30:05"})
        EXPECT_EQ(WithoutSecrets(text), text);
}

TEST(SecretsTest, TheLogTellsNone)
{
    struct Diary : ILogger
    {
        std::string text;

        void Log(const std::string& msg) override { text += msg; }
        void Warning(const std::string& msg) override { text += msg; }
        void Error(const std::string& msg) override { text += msg; }
        void Exception(const std::exception& exception) override { text += exception.what(); }
    };
    auto diary = std::make_shared<Diary>();
    LogKit::SetLogger(diary);
    const std::string message = "from http://ann:frog@pond;";
    LogKit::I(message), LogKit::W(message), LogKit::E(message);
    LogKit::Exception(std::runtime_error(message));
    LogKit::SetLogger(nullptr);
    EXPECT_EQ(diary->text,
              "from http://***@pond;from http://***@pond;from http://***@pond;from http://***@pond;");
}

} // namespace
} // namespace game
