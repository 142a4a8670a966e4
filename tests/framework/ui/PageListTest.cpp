#include "framework/ui/PageList.h"

#include "AppPlayer.h"

namespace game
{
namespace
{

struct PageListTest : testing::Test
{
    AppPlayer player;
    Ref<PageList> album = Scene::Root().AddTemplate("PhotoAlbum")->Get<PageList>();
    std::string eventLog;

    PageListTest()
    {
        album->onSnapFinish.Connect(album, [this](int page) { eventLog += std::to_string(page) + ","; });
        Show(5);
    }

    void Show(int count)
    {
        album->Show(count, [](Ref<Node> page, int index) { page->text = std::to_string(index); });
    }

    std::string Dots() const // "o*o": page 2 of 3 is selected
    {
        std::string dots;
        for (const Ref<Node>& dot : album->node.Child("dots")->Children())
            if (dot->Shown())
            {
                EXPECT_NE(dot->Child("DotNormal")->Shown(), dot->Child("DotSelect")->Shown());
                dots += dot->Child("DotSelect")->Shown() ? '*' : 'o';
            }
        return dots;
    }
};

TEST_F(PageListTest, SwipeScrollsOnePage)
{
    EXPECT_EQ(Dots(), "*oooo");
    for (int i = 0; i < 6; ++i)
    {
        player.Drag("PhotoAlbum", {-200, 0});
        player.Wait(1);
    }
    EXPECT_EQ(Dots(), "oooo*");
    EXPECT_EQ(album->offset, 4 * 300);
    EXPECT_TRUE(eventLog.starts_with("1,2,3,4,")) << eventLog;
}

// As with a banner, which widens the screens, or on a tablet.
TEST_F(PageListTest, PagesThatAreNarrowerThanTheListAreNotCutOff)
{
    album->node.size.x = 340;
    for (int page : {1, 2, 3})
    {
        player.Drag("PhotoAlbum", {-200, 0});
        player.Wait(1);
        EXPECT_EQ(album->offset, float(page * 300));
    }
}

TEST_F(PageListTest, TappingADotScrollsToItsPage)
{
    player.Wait(0.1f);
    player.Tap("dot3");
    player.Wait(1);
    EXPECT_EQ(Dots(), "ooo*o");
    EXPECT_EQ(eventLog, "3,");
}

TEST_F(PageListTest, HasADotForEachPage)
{
    album->ScrollToIndex(4);
    Show(3);
    EXPECT_EQ(Dots(), "oo*");
    EXPECT_FALSE(album->node.FindChild("dot3"));
    Show(4);
    EXPECT_EQ(Dots(), "oo*o");
    Show(0);
    EXPECT_EQ(Dots(), "");
}

} // namespace
} // namespace game
