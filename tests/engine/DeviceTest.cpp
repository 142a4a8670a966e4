/*
 * Checks which texts are opened as links, and how the language is derived from the environment.
 */
#include "engine/host/Device.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace engine
{

TEST(DeviceTest, OnlyLinksAreOpened)
{
    Device device;
    // A scheme starts with a letter, and may go on with digits, "+", "-" and ".", so "1a:b" below
    // is refused.
    for (const char* link :
         {"https://example.org/?a=$(b)&c=d", "mailto:someone@example.org", "market+x-1.0:a"})
    {
        device.OpenLink(link);
        EXPECT_EQ(device.openedLink, link);
    }
    device.openedLink.clear();
    for (const char* text : {"", ":", "example.org", "/etc/passwd", "--help", "-x:y", "1a:b", "a b:c"})
        device.OpenLink(text);
    EXPECT_EQ(device.openedLink, "");
}

TEST(DeviceTest, SystemLanguageFollowsTheLocale)
{
    // Both variables take precedence over LANG and would hide the values set in the loop.
    unsetenv("LC_ALL");
    unsetenv("LC_MESSAGES");
    for (auto [locale, language] : {std::pair{"pt_BR.UTF-8", "pt-BR"},
                                    {"de", "de"},
                                    {"sr_RS@latin", "sr-RS"},
                                    {"C.UTF-8", "en"},
                                    {"POSIX", "en"},
                                    {"", "en"}})
    {
        setenv("LANG", locale, 1);
        EXPECT_EQ(SystemLanguage(), language);
    }
    setenv("LC_ALL", "zh_TW.UTF-8", 1);
    EXPECT_EQ(SystemLanguage(), "zh-TW");
}

} // namespace engine
