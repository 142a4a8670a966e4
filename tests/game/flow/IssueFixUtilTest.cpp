#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"

namespace game
{
namespace
{

// Players who had these features before the popups about them existed must not see them announced as new.
TEST(IssueFixUtilTest, OldPlayersGetNoUnlockPopups)
{
    for (bool isOld : {false, true})
    {
        GamePlayer player;
        if (isOld)
            for (const char* marker : {"Hint_Unlock_Disabled", "Fix_Journey_Unlock_Disabled"})
                App::LocalStorage->DeleteKey(marker);
        player.Wait(0.5f);
        for (const char* news : {"Unlock_Hint", "Journey_Unlock_Show"})
            EXPECT_EQ(App::LocalStorage->GetData(news, false), isOld) << news;
        App::LocalStorage->SetData("Unlock_Hint", false);
        player.Restart();
        player.Wait(0.5f);
        EXPECT_FALSE(App::LocalStorage->GetData("Unlock_Hint", true)) << "that is done once";
    }
}

} // namespace
} // namespace game
