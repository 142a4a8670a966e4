/*
 * Checks how texts get their placeholders filled and how numbers and percentages are written in
 * seven languages. The language is switched in the running app, so the formatting has to follow
 * each change without a restart.
 */
#include "game/player/LocalizationUtil.h"
#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"

namespace game
{
namespace
{

TEST(LocalizationUtilTest, TranslateReplacesPlaceholders)
{
    using LocalizationUtil::Translate;
    GamePlayer player;
    EXPECT_EQ(Translate("k_hint_num"), "{0}/{1}");
    EXPECT_EQ(Translate("k_hint_num", 2, 5), "2/5");
    EXPECT_EQ(Translate("k_hint_num", 2), "2/{1}");
    EXPECT_EQ(Translate("k_hint_num", "", 5), "/5");
    // {0} is filled first and gives {1}/{1}, and then 5 replaces both.
    EXPECT_EQ(Translate("k_hint_num", "{1}", 5), "5/5"); // an argument with a placeholder
}

TEST(LocalizationUtilTest, FormatsNumbersForTheLanguage)
{
    using namespace LocalizationUtil;
    GamePlayer player;
    player.Wait(0.5f);
    struct
    {
        // Spanish groups only from five digits on, so 1098 stays whole, and Hindi puts two digits
        // in each group above the thousands.
        const char *language, *small, *large, *percent;
    } cases[]{
        {"en", "1,098", "-1,234,567", "87.40%"},
        {"de-DE", "1.098", "-1.234.567", "87,40\u00A0%"},
        {"es-ES", "1098", "-1.234.567", "87,40\u00A0%"},
        {"fr-FR", "1\u202F098", "-1\u202F234\u202F567", "87,40\u202F%"},
        {"pt-BR", "1.098", "-1.234.567", "87,40%"},
        {"ru", "1\u00A0098", "-1\u00A0234\u00A0567", "87,40\u00A0%"},
        {"hi", "1,098", "-12,34,567", "87.40%"},
    };
    for (auto [language, small, large, percent] : cases)
    {
        App::Localization->ChangeLanguage(language);
        EXPECT_EQ(GroupDigits(999), "999");
        EXPECT_EQ(GroupDigits(-999), "-999");
        EXPECT_EQ(GroupDigits(1098), small) << language;
        EXPECT_EQ(GroupDigits(-1'234'567), large) << language;
        EXPECT_EQ(PercentOf(0.874f), percent) << language;
    }
}

} // namespace
} // namespace game
