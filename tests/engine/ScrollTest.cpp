/*
 * Checks scrolling of tall content in a window, and of lists that snap to pages or rows. The
 * fixture puts content 2000 high into a window 300 high, so offsets range from 0 to 1700. Fingers
 * and wheel are simulated through Scene or player, then the tests read the scroll's offset or the
 * content's position. Time has to pass after a release before the final values are checked, since
 * glides, spring-back and snapping run over several frames.
 */
#include "EngineTest.h"
#include "engine/assets/Assets.h"
#include "engine/templates/Template.h"
#include "engine/ui/List.h"

namespace engine
{

struct ScrollTest : EngineTest
{
    Ref<Node> window = Scene::Root().Add("window"), content = window->Add("content"),
              button = content->Add("button");
    Ref<Scroll> scroll;

    ScrollTest()
    {
        window->size = {100, 300};
        // Anchors and pivot hold the content to the window's top edge and stretch it to the
        // window's width, so a positive offset moves it up.
        content->anchor = {{0, 1}, {1, 1}};
        content->pivot = {0.5f, 1};
        content->size = {0, 2000};
        button->size = {100, 100};
        button->anchor = {{0.5f, 1}, {0.5f, 1}};
        button->position = {0, -100};
        button->clicked.Connect(button, [] { eventLog += "click,"; });
        scroll = window->Add<Scroll>();
        Assets::AddFolder("templates");
        Register<List>();
    }

    // Drags and holds the finger still before the release, so that there is no fling.
    void Push(Vec2 by)
    {
        Scene::Press({});
        Scene::Drag(by);
        player.Wait(0.5f);
        Scene::Release(by);
        Scene::Frame(1 / 60.f);
    }
};

TEST_F(ScrollTest, FollowsTheFingerAndGlidesAfterAFling)
{
    Scene::Press({});
    Scene::Drag({0, 7});
    // Even 7 units count in full, and at once, without a frame in between.
    EXPECT_EQ(scroll->offset, 7);
    Scene::Release({0, 7});
    scroll->offset = 0;
    Push({0, 100});
    player.Wait(1);
    EXPECT_NEAR(scroll->offset, 100, 0.01f);

    player.Drag("window", {0, 200}); // a fling at 1200 units per second
    player.Wait(0.2f);
    float soon = scroll->offset;
    // The offset was 100 and the finger moved 200, so more than 350 proves that the content glided
    // on after the release.
    EXPECT_GT(soon, 350);
    // A press stops the glide, and a release without a drag must not resume it.
    Scene::Press({});
    player.Wait(0.2f);
    EXPECT_EQ(scroll->offset, soon);
    Scene::Release({});
    player.Wait(1);
    EXPECT_EQ(scroll->offset, soon);
}

TEST_F(ScrollTest, ContentsFollowTheFingerInMirroredAndScaledScreens)
{
    Ref<Node> screen = Scene::Root().Add("screen"), row = screen->AddTemplate("Pages");
    Ref<List> pages = row->Get<List>();
    pages->Show(3, [](Ref<Node>, int) {});
    screen->mirrored = true;
    screen->scale = 0.5f;
    const Ref<Node> page = row->Child("content");
    const float start = page->WorldPosition().x;
    Scene::Press(row->WorldPosition());
    Scene::Drag(row->WorldPosition() + Vec2{20, 0});
    Scene::Frame(1 / 60.f);
    // The page has to follow the finger in world units: at scale 0.5, 20 of them are 40 units
    // inside the screen.
    EXPECT_NEAR(page->WorldPosition().x - start, 20, 0.01f);
    Scene::Release(row->WorldPosition() + Vec2{20, 0});
}

TEST_F(ScrollTest, FlingDistanceIsIndependentOfTheFrameRate)
{
    float ends[2];
    for (int i : {0, 1})
    {
        // Runs the same gesture at 120 and then at 30 frames per second. The finger moves 1000
        // units per second and lets go at 300.
        float frame = i ? 1 / 30.f : 1 / 120.f;
        scroll->offset = 0;
        Scene::Press({});
        for (float time = 0; time < 0.3f; time += frame)
        {
            Scene::Drag({0, 1000 * time});
            Scene::Frame(frame);
        }
        Scene::Release({0, 300});
        for (float time = 0; time < 4; time += frame)
            Scene::Frame(frame);
        ends[i] = scroll->offset;
    }
    EXPECT_GT(ends[0], 600);
    EXPECT_NEAR(ends[0], ends[1], 40);
}

TEST_F(ScrollTest, OverscrollSpringsBack)
{
    Scene::Press({});
    Scene::Drag({0, -200});
    Scene::Frame(1 / 60.f);
    // Pulling past the start leaves the offset at 0. The content itself gives way by less than the
    // finger's 200 units and springs back after the release.
    EXPECT_EQ(scroll->offset, 0);
    EXPECT_LT(content->position.y, -50);
    EXPECT_GT(content->position.y, -150);
    Scene::Drag({0, -100});
    Scene::Release({0, -100});
    player.Wait(1);
    EXPECT_EQ(content->position.y, 0);

    for (int i = 0; i < 5; ++i)
        player.Drag("window", {0, 2000});
    float furthest = 0;
    // The maximum is taken in the loop's step, after the frame, so the last frame counts too. The
    // content must shoot past its end at 1700 by 10 to 150 units and then return.
    for (int frame = 0; frame < 120; ++frame, furthest = std::max(furthest, content->position.y))
        Scene::Frame(1 / 60.f);
    EXPECT_GT(furthest, 1710);
    EXPECT_LT(furthest, 1700 + 150);
    EXPECT_EQ(content->position.y, 1700);
}

TEST_F(ScrollTest, DragOnAButtonScrollsInsteadOfClicking)
{
    player.Tap("button");
    // The finger goes down on the button, but no second click may be logged.
    player.Drag("button", {0, 50});
    EXPECT_EQ(eventLog, "click,");
    EXPECT_GE(scroll->offset, 50);
}

TEST_F(ScrollTest, DoesntScrollWhenDisabledOrWhenAllFits)
{
    scroll->enabled = false;
    Push({0, 100});
    EXPECT_EQ(scroll->offset, 0);
    scroll->enabled = true;
    // Content 200 high fits into the window of 300, so there is nothing to scroll.
    content->size = {0, 200};
    Push({0, -100});
    EXPECT_EQ(content->position.y, 0);
}

TEST_F(ScrollTest, WheelScrollsWhatIsUnderThePointer)
{
    // This pointer is outside the window. The events below leave out the place and so use the
    // origin, which is over it.
    Scene::Wheel()({.at = {0, 500}, .moved = {0, 150}});
    player.Wait(0.5f);
    EXPECT_EQ(scroll->offset, 0);
    // No frame passes between the notches, so the second must add to the first one's target: 2 *
    // 150 = 300.
    for (int notch = 0; notch < 2; ++notch)
        Scene::Wheel()({.moved = {0, 150}});
    player.Wait(1);
    EXPECT_EQ(scroll->offset, 300);
    Scene::Wheel()({.moved = {0, -1000}});
    player.Wait(1);
    EXPECT_EQ(scroll->offset, 0);
}

TEST_F(ScrollTest, FlingTurnsOnePage)
{
    // Takes the fixture's content, button and scroll along, so their Refs can't be used below.
    window->Destroy();
    Ref<List> pages = Scene::Root().AddTemplate("Pages")->Get<List>();
    pages->Show(4, [](Ref<Node> page, int index) { page->text = std::to_string(index); });
    // Lets the snapping finish, checks that the list rests exactly on a page 300 wide, and returns
    // that page.
    auto settle = [&] {
        player.Wait(1);
        EXPECT_EQ(pages->offset, 300.f * float(pages->Index()));
        return pages->Index();
    };
    // 100 is less than half a page, so it is the fling that turns the page.
    player.Drag("Pages", {-100, 0});
    EXPECT_EQ(settle(), 1);
    player.Drag("Pages", {-250, 0}); // a fast fling moves one page only
    EXPECT_EQ(settle(), 2);
    Push({100, 0}); // without a fling it snaps to the nearest page
    EXPECT_EQ(settle(), 2);
    player.Drag("Pages", {30, 0});
    EXPECT_EQ(settle(), 1);
    pages->SmoothScrollToIndex(3);
    EXPECT_EQ(settle(), 3);
    // Page 3 is the last of four, so the fling springs back.
    player.Drag("Pages", {-100, 0});
    EXPECT_EQ(settle(), 3);
    EXPECT_LE(pages->node.Child("content")->Children().size(), 4);
}

TEST_F(ScrollTest, GridSnapsToWholeRows)
{
    window->Destroy();
    Ref<List> shelf = Scene::Root().AddTemplate("Shelf")->Get<List>();
    std::map<int, Vec2> places;
    shelf->Show(100, [&](Ref<Node> thing, int index) { places[index] = thing->position; });
    // Of 100 things just the visible ones are made, 4 rows of 3. Thing 4 is in the second row and
    // second column, hence 100 to the right and 100 down.
    EXPECT_EQ(places.size(), 12);
    EXPECT_EQ(places[4], (Vec2{100, -100}));
    Push({0, 130});
    player.Wait(1);
    // 130 is nearest to the row at 100, whose first thing is number 3.
    EXPECT_EQ(shelf->offset, 100);
    EXPECT_EQ(shelf->Index(), 3);
    shelf->ScrollToIndex(99);
    // 100 things need 34 rows. Row 33 would start at 3300, but the list is 400 high and ends at
    // 3400 - 400 = 3000.
    EXPECT_EQ(shelf->offset, 34 * 100 - 400);
    EXPECT_TRUE(places.contains(99));
    EXPECT_FALSE(places.contains(100));
    for (int nowhere : {-1, 100})
    {
        shelf->ScrollToIndex(50);
        shelf->ScrollToIndex(nowhere);
        // Thing 50 is in row 16, hence 1600; indices out of range leave the offset as it was.
        EXPECT_EQ(shelf->offset, 1600);
    }
    shelf->Show(2, [](Ref<Node>, int) {});
    // Two things fit without scrolling, so the old offset of 1600 must be given up.
    EXPECT_EQ(shelf->offset, 0);
    shelf->Show(0, [](Ref<Node>, int) { FAIL(); });
    shelf->ScrollToIndex(1);
}

} // namespace engine
