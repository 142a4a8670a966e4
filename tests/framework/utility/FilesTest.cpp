#include "framework/utility/Files.h"
#include "engine/assets/Assets.h"
#include "framework/utility/Encrypt.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

using namespace Utility;

struct FilesTest : testing::Test
{
    Player player;
    TemporaryFolder folder;
    std::string file = folder.path + "/deep/down/file";
};

TEST_F(FilesTest, ReadsAndWritesBytes)
{
    std::string bytes("a\0b\r\n\xff", 6);
    Utility::Files::WriteBytesByFile(file, bytes);
    EXPECT_EQ(Utility::Files::ReadBytesByFile(file), bytes);
    Utility::Files::WriteStringByFile(file, "池");
    EXPECT_EQ(Utility::Files::ReadStringByFile(file), "池");

    Task writing = Utility::Files::WriteBytesByFileAsync(file, "later");
    while (writing.Running())
        player.Wait(0.1f);
    EXPECT_EQ(Utility::Files::ReadStringByFile(file), "later");
}

TEST_F(FilesTest, FailuresAreLogged)
{
    EXPECT_EQ(Utility::Files::ReadStringByFile(file), "");
    EXPECT_FALSE(Utility::Files::ReadBytesByFile(file));
    EXPECT_EQ(player.Errors().size(), 0);

    Utility::Files::WriteBytesByFile(folder.path, "no file");
    EXPECT_FALSE(Utility::Files::ReadBytesByFile(folder.path));
    std::vector<std::string> errors = player.Errors();
    ASSERT_EQ(errors.size(), 2);
    EXPECT_TRUE(errors[0].starts_with("File Write Fail! \n")) << errors[0];
}

TEST_F(FilesTest, CopiesStreamingAssets)
{
    Utility::Files::WriteStringByFile(folder.path + "/StreamingAssets/words.txt", "shipped");
    Utility::Files::WriteStringByFile(file, "an older one");
    Assets::AddFolder(folder.path);
    Utility::Files::CopyStreamingAssetsFile("words.txt", file);
    EXPECT_EQ(Utility::Files::ReadStringByFile(file), "shipped");
    Utility::Files::CopyStreamingAssetsFile("missing", file);
    EXPECT_EQ(Utility::Files::ReadStringByFile(file), "shipped");
}

TEST(EncryptTest, XorTwiceRestoresTheData)
{
    std::string data = Encrypt::ConcatenateBytes("ab", "c");
    EXPECT_EQ(&Encrypt::XOR(data, 0x21), &data);
    EXPECT_EQ(data, "@CB");
    EXPECT_EQ(Encrypt::XOR(data, 0x21), "abc");
}

} // namespace game
