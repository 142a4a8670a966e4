/*
 * Checks how values replace the numbered placeholders of a translated text.
 */
#include "game/screens/common/LocalizationUtil.h"
#include "GamePlayer.h"

namespace game
{
namespace
{

TEST(LocalizationUtilTest, FillsTextsWithValues)
{
    using LocalizationUtil::Translate;
    GamePlayer player;
    EXPECT_EQ(Translate("k_hint_num"), "{0}/{1}");
    EXPECT_EQ(Translate("k_hint_num", 2, 5), "2/5");
    // A placeholder without a value stays as it is, while an empty string counts as a value.
    EXPECT_EQ(Translate("k_hint_num", 2), "2/{1}");
    EXPECT_EQ(Translate("k_hint_num", "", 5), "/5");
    EXPECT_EQ(Translate("k_hint_num", "{1}", 5), "5/5"); // a text that is filled itself
}

} // namespace
} // namespace game
