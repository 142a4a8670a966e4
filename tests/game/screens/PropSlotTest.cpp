/*
 * Puts a hint slot into one state after another and compares the badge it shows with a table. For
 * each row a new GamePlayer starts, the prefab joins the scene, the player's data are brought to
 * the wanted level, count, ads and free use, and the slot's nodes are read back. No wait comes
 * between these changes and the checks, so the slot has to follow them at once.
 */
#include "game/screens/play/PropSlot.h"
#include "FakeAdsSdk.h"
#include "GamePlayer.h"
#include "framework/App.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"

namespace game
{
namespace
{

TEST(PropSlotTest, ShowsTheBadgeOfItsState)
{
    struct Case
    {
        int unlockLevel, count, adsLeft;
        bool isFree;
        std::string badge, text;
        float size = 0;
    };
    // The rows fix a precedence: a lock hides free use and 3 props, free use hides owned props,
    // and those hide the ad; buying is left when props and ads are both 0. A one-digit count has
    // size 42, while 10 and 1234 have 30.
    const Case cases[]{
        {.unlockLevel = 2, .count = 3, .adsLeft = 1, .isFree = true, .badge = "Locked"},
        {.unlockLevel = 1,
         .count = 3,
         .adsLeft = 1,
         .isFree = true,
         .badge = "Free",
         .text = "Free",
         .size = 36},
        {.unlockLevel = 1, .count = 9, .adsLeft = 1, .badge = "Owned", .text = "9", .size = 42},
        {.unlockLevel = 1, .count = 10, .adsLeft = 1, .badge = "Owned", .text = "10", .size = 30},
        {.unlockLevel = 1, .count = 1234, .adsLeft = 1, .badge = "Owned", .text = "1234", .size = 30},
        {.unlockLevel = 1, .count = 0, .adsLeft = 1, .badge = "FreeAd"},
        {.unlockLevel = 1, .count = 0, .adsLeft = 0, .badge = "Buy", .text = "150", .size = 36},
    };
    for (const Case& test : cases)
    {
        GamePlayer player;
        player.Wait(0.5f);
        FakeAdsSdk::Install();
        player.Wait(0.1f);
        Ref<Node> slot = Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/PropSlot");
        GameProp& prop = PlayerData::Instance().HintProp;
        RemoteConfigManager::Instance().journey.hint_unlock = test.unlockLevel;
        App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
        // Adds the difference, which is negative when the player already has more than the case
        // wants.
        prop.Add(test.count - prop.Count(), "", "", "");
        while (prop.DailyFreeAdLeftCount() > test.adsLeft)
            prop.TryUseDailyFreeAdChance();
        if (test.isFree)
            prop.SetGuideFreeUse();

        EXPECT_EQ(slot->Child("img_icon")->alpha < 1, test.badge == "Locked") << test.badge;
        for (const Ref<Node>& badge : slot->Child("obj_badge")->Children())
            EXPECT_EQ(badge->Shown(), badge->name == test.badge) << test.badge << " and " << badge->name;
        // Parts without text, such as pictures, are skipped, which is why Locked and FreeAd need
        // no text or size.
        for (const Ref<Node>& part : slot->Child(test.badge)->Children())
            if (!part->text.empty())
            {
                EXPECT_EQ(part->text, test.text);
                EXPECT_EQ(part->font.size, test.size);
                EXPECT_LT(part->TextSize().x + 20, slot->Child(test.badge)->size.x) << "in one line";
            }
    }
}

} // namespace
} // namespace game
