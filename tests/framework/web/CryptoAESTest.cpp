#include "framework/web/CryptoAES.h"
#include "engine/assets/Assets.h"
#include "framework/resources/GameSettingData.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

struct CryptoAESTest : testing::Test
{
    Player player;

    CryptoAESTest()
    {
        Assets::AddFolder("../../assets");
        Settings() = {{"aesKey", "0123456789abcdef"}, {"aesIv", "fedcba9876543210"}};
    }

    static std::vector<BuiltinInfo>& Settings() { return GameSettingData::Setting().builtinInfo; }

    static std::string ErrorOfDecrypting(const std::string& text)
    {
        try
        {
            CryptoAES::Decrypt(text);
        }
        catch (const std::exception& error)
        {
            return error.what();
        }
        return "";
    }
};

TEST_F(CryptoAESTest, EncryptsLikeTheServer)
{
    EXPECT_EQ(CryptoAES::Encrypt(""), "PEks7dlUzDg/PT7pPnKEhA==");
    EXPECT_EQ(CryptoAES::Encrypt("池"), "+R2QwsyHHgRJsZfV2JU5nA==");
    for (size_t size : {0, 1, 15, 16, 17, 31, 32, 100'000})
        EXPECT_EQ(CryptoAES::Decrypt(CryptoAES::Encrypt(std::string(size, 'x'))), std::string(size, 'x'));
    EXPECT_EQ(CryptoAES::Decrypt(CryptoAES::Encrypt("\xEF\xBB\xBFpond")), "pond");
}

TEST_F(CryptoAESTest, InvalidTextThrows)
{
    const std::string good = CryptoAES::Encrypt("pond");
    const std::string noBase64 = "the encrypted text is no valid Base64";
    const std::string damaged = "the text can't be decrypted: it is damaged, or has another key";
    const std::pair<std::string, std::string> cases[]{{"", damaged},
                                                      {"AAAA", damaged},
                                                      {good.substr(1), noBase64},
                                                      {"\n" + good.substr(1), noBase64},
                                                      {"=" + good.substr(1), noBase64},
                                                      {"A===", noBase64}};
    for (const auto& [text, error] : cases)
        EXPECT_EQ(ErrorOfDecrypting(text), error) << text;
    Settings()[0].value = "another key here";
    EXPECT_EQ(ErrorOfDecrypting(good), damaged);
}

TEST_F(CryptoAESTest, MissingKeyThrows)
{
    Settings()[1].value = "short";
    EXPECT_EQ(ErrorOfDecrypting("AAAA"), "builtinInfo in GameSetting.json has no aesIv of 16 bytes");
    Settings().clear();
    EXPECT_EQ(ErrorOfDecrypting("AAAA"), "builtinInfo in GameSetting.json has no aesKey of 16 bytes");
}

} // namespace game
