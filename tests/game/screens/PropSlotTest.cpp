#include "game/screens/play/PropSlot.h"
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
    for (const Case& now : cases)
    {
        GamePlayer player;
        Ref<Node> slot = Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/PropSlot");
        GameProp& prop = PlayerData::Instance().HintProp;
        RemoteConfigManager::Instance().journey.hint_unlock = now.unlockLevel;
        App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
        prop.Add(now.count - prop.Count(), "", "", "");
        while (prop.DailyFreeAdLeftCount() > now.adsLeft)
            prop.TryUseDailyFreeAdChance();
        if (now.isFree)
            prop.SetGuideFreeUse();

        EXPECT_EQ(slot->Child("img_icon")->alpha < 1, now.badge == "Locked") << now.badge;
        for (const Ref<Node>& badge : slot->Child("obj_badge")->Children())
            EXPECT_EQ(badge->Shown(), badge->name == now.badge) << now.badge << " and " << badge->name;
        for (const Ref<Node>& part : slot->Child(now.badge)->Children())
            if (!part->text.empty())
            {
                EXPECT_EQ(part->text, now.text);
                EXPECT_EQ(part->font.size, now.size);
                EXPECT_LT(part->TextSize().x + 20, slot->Child(now.badge)->size.x) << "in one line";
            }
    }
}

} // namespace
} // namespace game
