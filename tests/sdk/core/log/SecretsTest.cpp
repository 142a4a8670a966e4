#include "sdk/core/log/Secrets.h"
#include <ctime>
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

TEST(SecretsTest, RedactsOnlySecrets)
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
        {"Headers:\n  X-Api-Key: frog\n  Cookie: id=frog\n  Accept: text",
         "Headers:\n  X-Api-Key: ***\n  Cookie: ***\n  Accept: text"},
        {"sent authorization: Bearer frog\r\nnext", "sent authorization: ***\r\nnext"},
    };
    for (const auto& [text, told] : cases)
        EXPECT_EQ(RedactSecrets(text), told);
    for (const std::string text : {"", ":", "=", "?=", "\":", "\"key\":", "\"key\":\\", "://", "token=",
                                   "key:economy_config value:{\"a\": 1}", "cacheKey=remote:12, path=/a",
                                   "Authorization 不存在", "token 失效或过期，重新获取token", "12:30:05"})
        EXPECT_EQ(RedactSecrets(text), text);
}

TEST(SecretsTest, TruncatesWithoutRevealingSecrets)
{
    const std::string text = R"({"url":"https://Ann:FROG@pond.example/?token=FROG&x=1","key":"FROG"})";
    for (size_t most = 0; most < text.size(); ++most)
        EXPECT_EQ(RedactSecrets(text, most).find_first_of("FROG"), text.npos) << most;
    EXPECT_EQ(RedactSecrets(text, 40), R"({"url":"https://***@pond.example/?...)");
    EXPECT_EQ(RedactSecrets(text, text.size()), RedactSecrets(text));
}

TEST(SecretsTest, LongTextsAreFast)
{
    const std::clock_t begin = std::clock();
    for (const char* part : {":", "=", "://", "\":", "\\\":", "a: ", "?a=", "&", "\"a\":[", " :"})
    {
        std::string text;
        while (text.size() < 100'000)
            text += part;
        EXPECT_EQ(RedactSecrets(text), text);
    }
    EXPECT_LT(std::clock() - begin, 2 * CLOCKS_PER_SEC);
}

TEST(SecretsTest, ToSecretStringMasksTheMiddle)
{
    EXPECT_EQ(ToSecretString("abcdefgh", 2), "ab****gh");
    EXPECT_EQ(ToSecretString("abcde", 2), "ab*de");
    EXPECT_EQ(ToSecretString("日本語日本語", 2), "日本**本語");
    EXPECT_EQ(ToSecretString("abcd", 2), "****");
    EXPECT_EQ(ToSecretString("", 2), "");
}

} // namespace
} // namespace sdk
