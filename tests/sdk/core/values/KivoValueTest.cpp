/*
 * Fixes how a KivoValue converts, compares and passes through JSON. Conversions don't throw for
 * unsuitable content but return the fallback given by the caller, and looking up something absent
 * gives null. Equality takes the type into account, so equal numbers of different types differ.
 */
#include "sdk/core/values/KivoValue.h"

#include <cmath>
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

TEST(KivoValueTest, ConvertsBetweenTypes)
{
    // Halves round to the even neighbour: 7.5 gives 8 and 6.5 gives 6. The text 9007199254740993
    // is 2^53 + 1, exact as an integer but rounded to 2^53 as a double. 1e300 doesn't fit 64 bits,
    // so it gives the fallback.
    const struct
    {
        KivoValue value;
        bool isTrue;
        std::int64_t whole; // -1: not convertible
        double real;
        std::string text;
    } cases[]{{7, true, 7, 7, "7"},
              {7.5, true, 8, 7.5, "7.5"},
              {6.5, true, 6, 6.5, "6.5"},
              {"7", true, 7, 7, "7"},
              {"9007199254740993", true, 9007199254740993, 9007199254740992, "9007199254740993"},
              {"seven", false, -1, -1, "seven"},
              {"", false, -1, -1, ""},
              {true, true, 1, 1, "True"},
              {"true", true, -1, -1, "true"},
              {KivoValue(), false, -1, -1, "none"},
              {KivoBytes{1}, false, -1, -1, "none"},
              {1e300, true, -1, 1e300, "1e+300"},
              {KivoList{1, "a"}, false, -1, -1, R"([1,"a"])"}};
    for (const auto& [value, isTrue, whole, real, text] : cases)
    {
        EXPECT_EQ(value.ToBool(), isTrue) << text;
        EXPECT_EQ(value.ToInt(-1), whole) << text;
        EXPECT_EQ(value.ToDouble(-1), real) << text;
        EXPECT_EQ(value.ToText("none"), text);
    }
    EXPECT_TRUE(KivoValue("no answer").ToBool(true));
}

TEST(KivoValueTest, DifferentTypesAreNotEqual)
{
    EXPECT_NE(KivoValue(1), KivoValue(1.0));
    EXPECT_NE(KivoValue(false), KivoValue());
    EXPECT_EQ(KivoValue(0.0), KivoValue(-0.0));
    // Unlike with plain doubles, NaN equals itself here.
    EXPECT_EQ(KivoValue(std::nan("")), KivoValue(std::nan("")));
    EXPECT_EQ(KivoValue(KivoMap{{"a", 1}, {"b", 2}}), KivoValue(KivoMap{{"b", 2}, {"a", 1}}));
    // A repeated key keeps its last value, so "a" ends as 1.
    EXPECT_EQ(KivoMap(std::vector<KivoMap::Entry>{{"a", 0}, {"b", 2}, {"a", 1}}),
              (KivoMap{{"a", 1}, {"b", 2}}));
    // The largest unsigned number doesn't fit a signed 64-bit integer and is held as text, which
    // keeps its digits.
    EXPECT_EQ(KivoValue(~0ull), KivoValue("18446744073709551615"));
    EXPECT_NE(KivoValue(KivoMap{{"a", 1}, {"b", 2}}), KivoValue(KivoMap{{"a", 1}, {"c", 2}}));
    EXPECT_NE(KivoValue(KivoList{1, 2}), KivoValue(KivoList{2, 1}));
}

TEST(KivoValueTest, ReadsAndWritesAnyJson)
{
    const std::string json = R"({"z":[1,2.5,"x",true,null,{}],"a":{"b":-1}})";
    KivoValue value;
    ASSERT_TRUE(engine::FromJson(json, value));
    // Needs the keys in their original order, with "z" before "a".
    EXPECT_EQ(engine::ToJson(value), json);
    EXPECT_EQ(value["a"]["b"].ToInt(), -1);
    EXPECT_EQ(value["z"].Items().size(), 6);
    // Asks a list for a key, then asks the resulting null for another; neither step may throw.
    EXPECT_TRUE(value["z"]["b"]["c"].IsNull());
}

} // namespace
} // namespace sdk
