#include "framework/utility/Json.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

enum class Mode { Classic, Journey };

struct Record
{
    Mode _mode = Mode::Journey;
    std::string title = "untitled";
    std::optional<std::string> note;
    bool won = false;

    void Fields(auto& field)
    {
        field("_mode", _mode), field("title", title), field("note", note), field("won", won);
    }
};

struct JsonTest : testing::Test
{
    Player player;
};

TEST_F(JsonTest, WritesMembersUnderTheirOwnNames)
{
    EXPECT_EQ(Utility::Json::Serialize(Record()),
              R"({"_mode":1,"title":"untitled","note":null,"won":false})");
}

TEST_F(JsonTest, IgnoresUnknownMembersAndNulls)
{
    std::string text = R"({"_mode":null,"title":null,"won":null,"note":"n","unknown":[1]})";
    std::optional<Record> record = Utility::Json::Deserialize<Record>(text);
    ASSERT_TRUE(record);
    EXPECT_EQ(record->_mode, Mode::Journey);
    EXPECT_EQ(record->title, "untitled");
    EXPECT_EQ(record->note, "n");
    EXPECT_FALSE(record->won);
}

TEST_F(JsonTest, InvalidTextIsLogged)
{
    for (const char* text : {"", "{\"title\":", "{\"_mode\":\"fast\"}", "{\"_mode\":{}}"})
    {
        EXPECT_FALSE(Utility::Json::Deserialize<Record>(text)) << text;
        std::vector<std::string> errors = player.Errors();
        ASSERT_EQ(errors.size(), 1) << text;
        EXPECT_TRUE(errors[0].starts_with("Json Deserialize Error : ")) << errors[0];
    }
}

} // namespace game
