#include "sdk/core/values/Dates.h"
#include "sdk/core/values/Hash.h"
#include "sdk/core/values/IdUtils.h"
#include "sdk/core/values/LruCache.h"
#include "sdk/core/values/Retry.h"
#include "sdk/core/values/TextLists.h"
#include <gtest/gtest.h>
#include <regex>
#include <set>

namespace sdk
{
namespace
{

TEST(IdUtilsTest, UuidV4IsRandom)
{
    const std::regex form("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}");
    std::set<std::string> names;
    for (int i = 0; i < 100; ++i)
        names.insert(IdUtils::UuidV4());
    EXPECT_EQ(names.size(), 100);
    for (const std::string& name : names)
        EXPECT_TRUE(std::regex_match(name, form)) << name;
}

TEST(IdUtilsTest, UuidsAndHashesMatchKnownValues)
{
    const std::string dns = "6ba7b810-9dad-11d1-80b4-00c04fd430c8"; // the DNS namespace of RFC 4122
    EXPECT_EQ(IdUtils::UuidV5(dns, "python.org"), "886313e1-3b8a-5372-9b90-0c9aee199e5d");
    EXPECT_THROW(IdUtils::UuidV5("6ba7b810", "a"), std::invalid_argument);
    EXPECT_EQ(CompactFingerprint::Hash8("abc"), "32QVZK23");
    EXPECT_EQ(CompactFingerprint::Hash8(""), "HZJ4UX45");
    EXPECT_EQ(HashUtils::HashIntList({1, 2, 3}), 0x1162B687u);
    EXPECT_EQ(Murmur3::Hash32("", 0), 0u);
    EXPECT_EQ(Murmur3::Hash32("hello", 0), 0x248BFA47u);
    EXPECT_EQ(Murmur3::Hash32("The quick brown fox jumps over the lazy dog", 0), 0x2E4FF723u);
}

TEST(IdUtilsTest, UserUuidContainsAShortId)
{
    EXPECT_EQ(IdUtils::BuildKivoUserUuid("12345"), "1b6eb100-0000-0000-0000-003132333435");
    EXPECT_EQ(IdUtils::BuildKivoUserUuid("u-1234567"), "1b6eb100-0000-0000-0031-323334353637");
    EXPECT_EQ(IdUtils::BuildKivoUserUuid("abcd"), "");
    EXPECT_EQ(IdUtils::BuildKivoUserUuid("\u00FC1234"), "1b6eb100-0000-0000-0000-00fc31323334");
    for (const char* uid : {"12345678901234", "user-", "\u6C341234"})
        EXPECT_EQ(IdUtils::BuildKivoUserUuid(uid), IdUtils::KivoKeyUuid(uid)) << uid;
}

TEST(RetryTest, DelaysGrow)
{
    EXPECT_EQ(MathUtils::Fibonacci(0), 1);
    EXPECT_EQ(MathUtils::Fibonacci(2), 2);
    EXPECT_EQ(MathUtils::Fibonacci(50), 20365011074);
    std::string delays;
    for (int failures = 1; failures <= 15; ++failures)
        delays += std::to_string(int(RetryDelay(failures, 5, 900))) + " ";
    EXPECT_EQ(delays, "5 5 5 5 8 13 21 34 55 89 144 233 377 610 900 ");
}

TEST(LruCacheTest, EvictsTheLeastRecentlyUsed)
{
    std::string removed;
    LruCache<std::string, int> cache(2, [&](const std::string& key, int) { removed += key; });
    cache.Set("a", 1);
    cache.Set("b", 2);
    EXPECT_EQ(cache.TryGet("a"), 1);
    cache.Set("c", 3);
    EXPECT_EQ(removed, "b");
    cache.Set("a", 4);
    EXPECT_EQ(removed, "b");
    EXPECT_EQ(cache.TryGet("b"), std::nullopt);
    cache.Clear();
    EXPECT_EQ(removed, "bac");
    EXPECT_EQ(cache.GetOrAdd("d", [](auto&) { return 5; }), 5);
    EXPECT_EQ(cache.GetOrAdd("d", [](auto&) { return 6; }), 5);
    EXPECT_THROW((LruCache<int, int>(0)), std::invalid_argument);
}

TEST(TextListsTest, ConvertToAndFromAString)
{
    EXPECT_EQ(PipeSeparatedStringList::Parse("a| b||c").ToText(), "a| b|c");
    EXPECT_EQ(StringToIntDictionary::Parse("a:1;b:x;c;;d:2:3;a:4;e:-5").ToText(), "a:4;e:-5");
    EXPECT_EQ(StringToIntDictionary::Parse("a: 1; b : 2").ToText(), "a:1;b:2");
    PipeSeparatedStringList list;
    EXPECT_TRUE(engine::FromJson(R"("a|b")", list));
    EXPECT_EQ(engine::ToJson(list), R"("a|b")");
}

TEST(DatesTest, DayStartsAtMidnightUtc)
{
    EXPECT_EQ(DateTimeUtils::yyyyMMddUtcNum(1'717'199'999'999), 20240531);
    EXPECT_EQ(DateTimeUtils::yyyyMMddUtcNum(1'717'200'000'000), 20240601);
    EXPECT_THROW(DateTimeSpan(2, 1), std::invalid_argument);
    EXPECT_TRUE(DateTimeSpan(1, 2).IsExpired());
}

} // namespace
} // namespace sdk
