/*
 * Checks that a letter to support opens as a mailto link with percent-encoded subject and body, so
 * that an & in the player's text cannot split the link.
 */
#include "game/flow/PlayerData.h"
#include "GamePlayer.h"
#include "engine/host/Device.h"

namespace game
{
namespace
{

TEST(PlayerDataTest, ALetterToSupportNamesWhatThePlayerWrites)
{
    GamePlayer player;
    PlayerData::Instance().ContactUs("A & B", "Where is my coin?");
    const std::string& letter = ThisDevice().openedLink;
    EXPECT_TRUE(letter.starts_with("mailto:support@")) << letter;
    EXPECT_NE(letter.find("?subject=A%20%26%20B&body="), std::string::npos) << letter;
    EXPECT_TRUE(letter.ends_with("Where%20is%20my%20coin%3F")) << letter;
}

} // namespace
} // namespace game
