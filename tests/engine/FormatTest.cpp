/*
 * Pins down the exact text that Format and ToText produce: placeholders are filled by index in a
 * single pass, and numbers and enum values become text whatever C locale is set.
 */
#include "engine/values/Format.h"
#include <gtest/gtest.h>
#include <limits>
#include <locale.h>

namespace engine
{

TEST(FormatTest, FillsPlaceholdersInAnyOrder)
{
    EXPECT_EQ(Format("{1} of {0}, {1}!", 7, 3), "3 of 7, 3!");
    EXPECT_EQ(Format("{0}{1}", "{1}", "{0}"), "{1}{0}");
    // With two arguments only {0} and {1} are placeholders, and anything else in braces stays as
    // written. Doubled braces are no escape: in {{0}} the inner part becomes 5 and the outer pair
    // remains.
    EXPECT_EQ(Format("{{0}} {2} {} {-1} {0:P2} {x} {99999999999999999999} {", 5, 6),
              "{5} {2} {} {-1} {0:P2} {x} {99999999999999999999} {");
    EXPECT_EQ(Format("", 1), "");
}

enum class Level { Cellar = -100, Ground = 0, First, Roof = 201 };

template <class First, class Second> struct Pair
{
    enum class Side { Left, Right };
};

TEST(FormatTest, NumbersAreShortAndIgnoreTheLocale)
{
    // German uses a decimal comma, so functions that follow the locale, such as printf, would
    // write 0,1 here.
    setlocale(LC_ALL, "de_DE.UTF-8");
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(0.1), "0.1");
    EXPECT_EQ(ToText(1 / 3.), "0.3333333333333333");
    EXPECT_EQ(ToText(100'000.f), "100000");
    EXPECT_EQ(ToText(-0.0001), "-0.0001");
    EXPECT_EQ(ToText(1e30), "1e+30");
    EXPECT_EQ(ToText(std::numeric_limits<long long>::min()), "-9223372036854775808");
    EXPECT_EQ(ToText(std::numeric_limits<size_t>::max()), "18446744073709551615");
    EXPECT_EQ(ToText(true), "True");
    EXPECT_EQ(ToText(Level::First), "First");
    EXPECT_EQ(ToText(Level::Cellar) + ToText(Level::Roof), "CellarRoof");
    EXPECT_EQ(ToText(Level(7)) + "," + ToText(Level(1000)), "7,1000");
    EXPECT_EQ(ToText(Pair<int, bool>::Side::Right), "Right");
}

} // namespace engine
