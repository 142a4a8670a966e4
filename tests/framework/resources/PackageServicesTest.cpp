/*
 * Checks the helpers around packages: the URLs they are fetched from, the lookup of files in the
 * build, and the XOR scrambling of their content. The scrambling is tested first on strings in
 * memory and then through files, where one class writes what the other reads back. Expected values
 * are spelled out, so a change of the format fails here even if both directions still agree.
 */
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "framework/resources/DecryptoHTXOR.h"
#include "framework/resources/EncryptoHTXOR.h"
#include "framework/resources/RemoteServices.h"
#include "framework/resources/StreamingAssetsHelper.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

using namespace engine;

TEST(RemoteServicesTest, OnlyTheVersionFileHasAGeneration)
{
    RemoteServices pond{"https://main", "https://spare", "7 & 8", "Pond"};
    // The generation is escaped for the query: each space becomes %20 and the ampersand %26, which
    // would otherwise start another parameter.
    EXPECT_EQ(pond.GetRemoteMainURL("Pond.version"),
              "https://main/Bundles/Android/Pond/Pond.version?generation=7%20%26%208");
    EXPECT_EQ(pond.GetRemoteFallbackURL("1.bundle"), "https://spare/Bundles/Android/Pond/1.bundle");
}

TEST(StreamingAssetsHelperTest, FindsFilesByPackageNameAndChecksum)
{
    TemporaryFolder folder;
    Files::Write(
        folder.path + "/Resources/BuildinFileManifest.json",
        R"({"BuildinFiles": [{"PackageName": "Pond", "FileName": "1.bundle", "FileCRC32": "0af3"}]})");
    Assets::AddFolder(folder.path);
    EXPECT_TRUE(StreamingAssetsHelper::FileExists("Pond", "1.bundle", "0af3"));
    // The checksum is compared as text, so upper case doesn't match.
    EXPECT_FALSE(StreamingAssetsHelper::FileExists("Pond", "1.bundle", "0AF3"));
    EXPECT_FALSE(StreamingAssetsHelper::FileExists("Lake", "1.bundle", "0af3"));
}

TEST(ScramblingTest, XorBytesUsesTheHeadKeyForTheFirstQuarter)
{
    // With the keys 1 and 2, 'a' (0x61) becomes '`' (0x60) or 'c' (0x63). The quarter is rounded
    // down: 3 bytes have no head, while 8 and 11 bytes both have one of 2.
    for (auto [original, scrambled] : {std::pair<std::string, std::string>{"", ""},
                                       {"aaa", "ccc"},
                                       {"aaaaaaaa", "``cccccc"},
                                       {"aaaaaaaaaaa", "``ccccccccc"}})
    {
        std::string bytes = original;
        EncryptoHTXOR::XORBytes(bytes, 1, 2);
        EXPECT_EQ(bytes, scrambled);
        // XOR with the same keys undoes itself, so the second pass gives the original.
        DecryptoHTXOR::XORBytes(bytes, 1, 2);
        EXPECT_EQ(bytes, original);
    }
}

TEST(ScramblingTest, DecryptStreamRestoresTheFile)
{
    Player player;
    TemporaryFolder folder;
    // The length is given because the content starts with a zero byte, at which a plain literal
    // would end. The line break shows whether files are handled as binary.
    const std::string content("\0\xFF\r\n a package", 14);
    Files::Write(folder.path + "/plain", content);
    Files::Write(folder.path + "/scrambled",
                 EncryptoHTXOR::Encrypt(folder.path + "/plain", 0x5a, 0xc3).value());
    EXPECT_NE(Files::Read(folder.path + "/scrambled"), content);
    EXPECT_EQ(DecryptoHTXOR::DecryptStream(folder.path + "/scrambled", 0x5a, 0xc3), content);

    EXPECT_EQ(EncryptoHTXOR::Encrypt("missing", 1, 2), std::nullopt);
    EXPECT_EQ(DecryptoHTXOR::DecryptStream("missing", 1, 2), std::nullopt);
    // Each of the two missing files gives no value and logs one error.
    EXPECT_EQ(player.Errors().size(), 2u);
}

} // namespace game
