/*
 * Checks the conversion between JSON and C++ values: records, enums, maps, optionals, colors and
 * raw JSON. A record lists its members once in Fields, which serves reading as well as writing.
 * Most tests read a text into a default record and compare what it holds afterwards, often by
 * writing it back with ToJson. The rule behind them is that a member of the wrong type keeps its
 * value and reading goes on, while broken syntax or a wrong outermost type makes the whole call
 * fail.
 */
#include "engine/assets/Data.h"
#include <gtest/gtest.h>
#include <limits>
#include <map>
#include <optional>

namespace engine
{

enum class Side { Left, Right };

struct Tile
{
    int id = 1;
    // A tile contains tiles, so that nested records and the error messages from inside them can be
    // tested.
    std::vector<Tile> below;

    void Fields(auto& field) { field("id", id), field("below", below); }
};

struct Save
{
    // The defaults differ from zero and empty where possible, so that a member that was reset by
    // mistake is noticed.
    int id = 7;
    long long time = 8;
    float part = 0.5f;
    double exact = 0.25;
    bool on = true;
    Side side = Side::Right;
    std::string name = "none";
    std::optional<int> best;
    std::vector<int> list{1};
    std::map<Side, float> map;
    std::map<int, std::string> names;
    Tile tile;

    void Fields(auto& field)
    {
        field("id", id), field("time", time), field("part", part), field("exact", exact), field("on", on);
        field("side", side), field("name", name), field("best", best), field("list", list), field("map", map);
        field("names", names), field("tile", tile);
    }
};

// Reads one JSON member into a default Save, and returns the result as JSON.
static std::string After(const std::string& member)
{
    // Reading must succeed even if the member is invalid. With an empty text this reads "{}" and
    // returns the defaults.
    Save save;
    EXPECT_TRUE(FromJson("{" + member + "}", save)) << member;
    return ToJson(save);
}

TEST(DataTest, RecordsAreWrittenInTheOrderOfDeclaration)
{
    // The time needs more than 32 bits, and 0.1f must not be written as 0.10000000149. An enum is
    // written as a number when it is a value, but by its name when it is a key.
    Save save{.time = 1'700'000'000'000, .part = 0.1f, .map{{Side::Right, 0.5f}}, .names{{-3, "a"}}};
    EXPECT_EQ(ToJson(save), R"({"id":7,"time":1700000000000,"part":0.1,"exact":0.25,"on":true,"side":1,)"
                            R"("name":"none","best":null,"list":[1],"map":{"Right":0.5},"names":{"-3":"a"},)"
                            R"("tile":{"id":1,"below":[]}})");
    EXPECT_EQ(ToJson(std::vector{1}, true), "[\n  1\n]");
    // A byte that is not valid UTF-8 is replaced, so the output stays valid.
    EXPECT_EQ(ToJson(std::string("\xff")), "\"\uFFFD\"");
}

TEST(DataTest, ConvertsNumbersTextsAndNames)
{
    Save save;
    // 9007199254740993 is 2^53 + 1, which a double can't hold, so the text must be read as an
    // integer. A fraction is cut off for an integer: 2.5 becomes 2. The map key "1" means
    // Side::Right by its number.
    ASSERT_TRUE(FromJson(R"({"id":"12","time":"9007199254740993","part":"2.5","exact":3,"on":1,"side":"Left",
                            "name":5,"best":"6","list":["1",2.0,2.5],"map":{"Left":"1","1":2}})",
                         save));
    EXPECT_EQ(save.id, 12);
    EXPECT_EQ(save.time, 9007199254740993);
    EXPECT_EQ(save.part, 2.5f);
    EXPECT_EQ(save.exact, 3);
    EXPECT_EQ(save.on, true);
    EXPECT_EQ(save.side, Side::Left);
    EXPECT_EQ(save.name, "5");
    EXPECT_EQ(save.best, 6);
    EXPECT_EQ(save.list, (std::vector{1, 2, 2}));
    EXPECT_EQ(save.map, (std::map<Side, float>{{Side::Left, 1}, {Side::Right, 2}}));
}

TEST(DataTest, InvalidMembersKeepTheirValues)
{
    std::string untouched = After("");
    // Several numbers are just out of range: 2147483648 is one more than the largest int, 9.3e18
    // exceeds 2^63, about 9.22e18, and 1e39 exceeds the largest float, about 3.4e38. Numbers
    // followed by other text are refused as a whole.
    for (const char* member : {R"("id":"abc")",         R"("id":"")",
                               R"("id":"12 coins")",    R"("id":2147483648)",
                               R"("id":1e300)",         R"("id":null)",
                               R"("id":[5])",           R"("time":18446744073709551615)",
                               R"("time":9.3e18)",      R"("time":"nan")",
                               R"("part":1e39)",        R"("exact":"inf")",
                               R"("on":"maybe")",       R"("side":"Up")",
                               R"("side":{})",          R"("name":null)",
                               R"("name":[1])",         R"("best":"x")",
                               R"("list":{"a":1})",     R"("list":7)",
                               R"("map":[1])",          R"("map":{"Up":1,"Left":"x"})",
                               R"("names":{"x":"a"})",  R"("tile":[1])",
                               R"("tile":{"below":5})", R"("unknown":{"id":5})"})
        EXPECT_EQ(After(member), untouched) << member;
    // An invalid element becomes 0 instead of being left out, so the others keep their positions.
    // Of two members with the same name the last one wins.
    EXPECT_EQ(After(R"("list":[1,"x",3])"), After(R"("list":[1,0,3])"));
    EXPECT_EQ(After(R"("id":1,"id":2)"), After(R"("id":2)"));
}

// Reads any JSON value into a text that names the type of each value, like "list(integer 1, text a)".
struct Tree
{
    std::string text;
};

static void Read(const Data& data, Tree& tree)
{
    // Indexed by json::Kind, so the order must be that of the enum. Kinds that are followed by a
    // value end with a space.
    static const char* const Kinds[]{"null", "bool ", "integer ", "float ", "text ", "list", "record"};
    json::Kind kind = json::KindOf(data);
    tree.text = Kinds[int(kind)];
    bool isList = kind == json::Kind::List, isRecord = kind == json::Kind::Record;
    if (!isList && !isRecord)
    {
        std::string value;
        if (kind != json::Kind::Null)
            Read(data, value);
        tree.text += value;
        return;
    }
    for (int i = 0; i < json::Count(data); ++i)
    {
        Tree below;
        // Calls this same function for each element, as the target is a Tree.
        Read(json::Element(data, i), below);
        tree.text += (i == 0 ? "(" : ", ") + (isRecord ? json::KeyOf(data, i) + ": " : "") + below.text;
    }
    tree.text += ")";
}

TEST(DataTest, KindOfReturnsTheTypeOfEachValue)
{
    Tree tree;
    // 9223372036854775807 is the largest 64-bit integer. One more no longer fits and is therefore
    // a float.
    ASSERT_TRUE(
        FromJson(R"({"z":null,"a":[true,-7,7.0,"7"],"b":[9223372036854775807,9223372036854775808]})", tree));
    EXPECT_EQ(tree.text, "record(z: null, a: list(bool true, integer -7, float 7.0, text 7), "
                         "b: list(integer 9223372036854775807, float 9223372036854775808))");
}

TEST(DataTest, JsonTextRoundTrips)
{
    // Some of the texts look like JSON themselves. They must come back as quoted texts, "1.10"
    // with its last zero. The keys are in alphabetical order because the map writes them that way.
    std::string text =
        R"({"a":{"free_s":180,"list":[1.5,null]},"b":[],"c":true,"d":7,"e":"a text","f":"1.10",)"
        R"("g":"null","h":"\"quoted\"","i":"{","j":""})";
    std::map<std::string, JsonText> values;
    ASSERT_TRUE(FromJson(text, values));
    EXPECT_EQ(values["a"].text, R"({"free_s":180,"list":[1.5,null]})");
    EXPECT_EQ(ToJson(values), text);
    // So many open brackets are no valid JSON, so they are written as a text: 100,000 characters
    // and two quotes.
    EXPECT_EQ(ToJson(JsonText{std::string(100'000, '[')}).size(), 100'002);
}

struct Label
{
    Color color{0, 0, 0, 1};
    Vec2 size{1, 2};

    void Fields(auto& field) { field("color", color), field("size", size); }
};

TEST(DataTest, InvalidColorsAndPointsKeepTheirValues)
{
    Label label;
    // The last two digits are the alpha: hexadecimal 80 is 128 of 255.
    EXPECT_TRUE(FromJson(R"({"color":"#FF000080","size":["3",4]})", label));
    EXPECT_EQ(label.color, (Color{1, 0, 0, 128 / 255.f}));
    EXPECT_EQ(label.size, (Vec2{3, 4}));
    // A point with one bad coordinate, like [5,"x"], must not be changed by half.
    for (const char* text :
         {R"({"color":"red"})", R"({"color":"#12345"})", R"({"color":"#GG0000"})", R"({"color":5})",
          R"({"size":[5]})", R"({"size":[5,"x"]})", R"({"size":{"x":5}})"})
    {
        Label read;
        EXPECT_TRUE(FromJson(text, read));
        EXPECT_EQ(read.color, Label().color) << text;
        EXPECT_EQ(read.size, Label().size) << text;
    }
}

TEST(DataTest, LongNumbersAreExact)
{
    auto expectSame = [](auto number) {
        // Each number is read once as a number and once as a text in quotes.
        for (const std::string& text : {ToJson(number), '"' + ToJson(number) + '"'})
        {
            decltype(number) read = 0;
            EXPECT_TRUE(FromJson(text, read));
            EXPECT_EQ(read, number);
        }
    };
    expectSame(std::numeric_limits<long long>::min());
    expectSame(std::numeric_limits<long long>::max());
    // On 64-bit Linux std::int64_t is long, a different type from long long, so both are tested.
    expectSame(std::numeric_limits<std::int64_t>::min());
    expectSame(std::numeric_limits<std::uint64_t>::max());
    expectSame(std::numeric_limits<unsigned long long>::max());

    std::uint64_t number = 5;
    // A value that is not inside a record has no default to fall back on, so the call itself
    // fails. The last number is 2^64, one too many.
    for (const char* text : {"-1", "\"-1\"", "1.9e19", "18446744073709551616"})
        EXPECT_FALSE(FromJson(text, number)) << text;
    EXPECT_EQ(number, 5);
}

TEST(DataTest, LargeObjectsFailBeforeTheyStopTheGameForSeconds)
{
    // Ten objects of 9,001 members each make 90,010 members.
    std::string members, objects;
    for (int i = 0; i < 9'000; ++i)
        members += "\"" + std::to_string(i) + "\": 0, ";
    for (int i = 0; i < 10; ++i)
        objects += "{" + members + "\"id\": 0}, ";
    Save save;
    EXPECT_NE(FromJson("[" + objects + "0]", save).error.find("too many members"), std::string::npos);
}

TEST(DataTest, InvalidJsonFailsWithLineAndColumn)
{
    std::string deep(100'000, '[');
    // Nesting of 100,000 levels must fail without exhausting the stack, whether or not the
    // brackets are closed. The last two texts are valid JSON, but no records.
    for (const std::string& text :
         {std::string("{"), std::string(), std::string("{\"id\":\"\xff\"}"), deep,
          deep + std::string(deep.size(), ']'), std::string("[1]"), std::string("null")})
    {
        Save save;
        EXPECT_FALSE(FromJson(text, save)) << text.substr(0, 20);
    }
    auto error = [](const std::string& text) {
        Save save;
        return FromJson(text, save).error;
    };
    EXPECT_EQ(error("{\n  \"id\": 5,\n  oops\n}").substr(0, 16), "line 3, column 3");
    // The error points to where the nesting becomes too deep, not to the end of the text.
    EXPECT_EQ(error("[\n" + deep).substr(0, 18), "line 2, column 500");
    EXPECT_EQ(error(R"({"name": "frog)").find("frog"), std::string::npos) << "it may be secret";
    // Brackets inside a text don't count as nesting, and unknown members are no error.
    EXPECT_EQ(error(R"({"name": "[[[\"{{{", "unknown": 1})"), "");
    // Only the first invalid member is reported, under its own name without the path to it.
    EXPECT_EQ(error(R"({"id": "x", "tile": {"below": [{"id": 1}, {"id": true, "below": "5"}]}})"),
              "id: \"x\" is no number");
    EXPECT_EQ(error(R"({"tile": {"below": [{"id": 1}, {"below": 5}]}})"), "below: 5 is no list");
}

} // namespace engine
