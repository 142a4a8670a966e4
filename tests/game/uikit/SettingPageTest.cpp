/*
 * Builds setting pages from lists of items and checks how the rows are grouped, hidden, placed and
 * kept in step with their values. Most tests go through Open, which replaces the previous page,
 * creates the new one in player.top and waits for its layout; then they look up nodes by the names
 * of the rows, tap them or change a value, and compare. Tests about the first frames, the bar, the
 * navigator or early destruction call SettingPage::Create themselves, and one builds the footer
 * without a page.
 */
#include "sdk/uikit/settings/SettingPage.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/uikit/settings/EntranceUtil.h"
#include "sdk/uikit/settings/SettingBuilder.h"
#include "uikit/KitPlayer.h"

namespace game
{
namespace
{

class SettingPageTest : public testing::Test
{
protected:
    void Open(std::vector<sdk::SettingItem> items)
    {
        // The old page has to go first. Pages share node names such as txt_version, and a lookup
        // could otherwise find the old node.
        for (const Ref<Node>& old : player.top->Children())
            old->Destroy();
        sdk::SettingPage::Create({.PageItems = std::move(items),
                                  .Container = player.top,
                                  .CustomCheatHandler = [this] { ++cheats; }});
        player.Wait(0.1f);
    }

    // World positions grow upwards, so a node that moves down on the screen gets a smaller value.
    float YOf(const std::string& node) { return player.top->Child(node)->WorldPosition().y; }

    KitPlayer player;
    int cheats = 0;
};

// The name serves as title and as node name, so a test finds the row by it. The row follows the
// value behind the pointer, also when that changes later; without a pointer it is simply shown.
sdk::EntranceSetting Row(const std::string& name, Value<bool>* visible = nullptr)
{
    return {.Name = name, .Title = name, .Visible = visible};
}

TEST_F(SettingPageTest, AdjacentRowsShareAGroup)
{
    using sdk::SettingPage;
    // The neighbors a and b are put together, the explicit group stays on its own, and d, which
    // follows it, starts a third group without a title.
    auto groups =
        SettingPage::RebuildItems({Row("a"), Row("b"), sdk::GroupSetting{"Group", {Row("c")}}, Row("d")});
    ASSERT_EQ(groups.size(), 3u);
    EXPECT_EQ(groups[0].Items.size(), 2u);
    EXPECT_EQ(groups[1].Title, "Group");
    EXPECT_EQ(groups[2].Title, "");
}

TEST_F(SettingPageTest, FooterIsAtTheBottomUnlessRowsNeedTheSpace)
{
    Value<bool> visible(true);
    Open({Row("first"), Row("second", &visible)});
    // Measured with both rows shown. The footer stands at the bottom of the page and not behind
    // the last row, so hiding a row must not move it.
    const float foot = YOf("txt_version");
    visible.Set(false);
    player.Wait(0.1f);
    EXPECT_FALSE(player.top->Child("second")->Shown());
    EXPECT_EQ(YOf("txt_version"), foot);

    // Taken from the short page, because Open removes that page in the next step. On the long page
    // the gap at the bottom must equal this one at the top.
    const engine::Edges gaps = player.top->Child("version_container")->layout.padding;
    // Thirty rows are higher than the screen, so the footer is pushed down and its y gets smaller.
    Open(std::vector<sdk::SettingItem>(30, Row("row")));
    EXPECT_LT(YOf("txt_version"), foot);
    EXPECT_EQ(player.top->Child("version_container")->layout.padding.bottom, gaps.top);
    player.Drag("list", {0, 800});
    player.Wait(0.5f);
    // After a drag of 800 upwards the content must stay above 700, which shows that the list
    // scrolls and doesn't spring back.
    EXPECT_GT(player.top->Child("content")->position.y, 700);
}

TEST_F(SettingPageTest, FooterIsInItsPlaceFromTheFirstFrameOn)
{
    // The inset is in force before the page is created, so the page has to allow for it from the
    // start.
    ThisDevice().safeArea.top = 177;
    player.Wait(0.1f);
    sdk::SettingPage::Create({.Container = player.top});
    player.Wait(1 / 60.f);
    // Taken after a single frame. If the layout needed more of them, the footer would be elsewhere
    // 0.1 seconds later and the user would see it jump.
    const float foot = YOf("txt_version");
    player.Wait(0.1f);
    EXPECT_EQ(YOf("txt_version"), foot);
}

TEST_F(SettingPageTest, GroupIsHiddenWithoutVisibleRows)
{
    // The title of the group depends on three values: it is seen if the group is visible and at
    // least one of its rows is. Turning the second row on is enough to show it, and turning the
    // group off hides it although both rows are on by then. The changes take effect without a
    // wait.
    Value<bool> first(false), second(false), group(true);
    Open({sdk::GroupSetting{"Group", {Row("first", &first), Row("second", &second)}, &group}});
    EXPECT_FALSE(player.Sees("txt_group"));
    second.Set(true);
    EXPECT_TRUE(player.Sees("txt_group"));
    group.Set(false);
    first.Set(true);
    EXPECT_FALSE(player.Sees("txt_group"));
}

TEST_F(SettingPageTest, SwitchFollowsItsSetting)
{
    sdk::SettingData<bool>& setting = sdk::KivoSettings::Instance().Music;
    std::vector<bool> requested;
    bool accepts = false;
    // A tap only asks: OnChanged gets the wanted value, and the setting changes if it returns
    // true. The comma operator here notes the request and then returns accepts, which is captured
    // by reference so that the test can change the answer between the taps.
    Open({sdk::SwitchSetting{.Name = "row",
                             .EnabledTitle = "On",
                             .DisabledTitle = "Off",
                             .SettingData = setting,
                             .OnChanged = [&](bool isOn) { return requested.push_back(isOn), accepts; }}});
    player.Tap("row");
    EXPECT_TRUE(setting.Get());
    EXPECT_TRUE(player.Sees("img_switch_on"));
    accepts = true;
    player.Tap("row");
    EXPECT_FALSE(setting.Get());
    EXPECT_TRUE(player.Sees("img_switch_off"));
    EXPECT_EQ(player.Read("row/texts/txt_title"), "Off");
    setting.Set(true);
    EXPECT_TRUE(player.Sees("img_switch_on"));
    // Both taps asked for off, the first one in vain. The change made by Set in the code moves the
    // switch but asks nobody, so there is no third entry.
    EXPECT_EQ(requested, (std::vector<bool>{false, false}));
    player.Wait(0.5f); // until the sound of the tap is loaded
}

TEST_F(SettingPageTest, SwitchCanHaveAValueThatIsNotStored)
{
    // A plain value in memory takes the place of a stored setting; a tap on the row writes to it
    // directly.
    Value<bool> isOn(false);
    sdk::SwitchSetting vibration = sdk::EntranceUtil::VibrationEntranceProps(isOn);
    vibration.Leading = "Assets/Kivo/UI/Bundle/Setting/ic_shock";
    Open({vibration});
    player.Tap("Vibration");
    EXPECT_TRUE(isOn.Get());
    EXPECT_TRUE(player.Sees("img_switch_on"));
    player.Wait(0.5f); // until the sound of the tap is loaded
}

// The function for the OnTap of an option.
template <class T> auto Store(sdk::SettingData<T>& setting)
{
    // Keeps a reference, so the setting has to be alive whenever the option is tapped.
    return [&setting](T value) {
        setting.Set(value);
        return Future<bool>();
    };
}

TEST_F(SettingPageTest, SelectedOptionHasACheckMark)
{
    // The setting starts at 2, so Fast carries the mark before any tap.
    sdk::SettingData<int> speed(sdk::PropertyKey::General("speed"), 2);
    const sdk::CheckedGroupSetting<int> speeds{
        .Items = {{.Title = "Slow", .Value = 1, .OnTap = Store(speed)},
                  {.Title = "Fast", .Value = 2, .OnTap = Store(speed)}},
        .SettingData = speed,
        .UseDivider = true};
    // The callback refers to speeds and doesn't copy it, so the group has to exist when the row is
    // built.
    Open({sdk::CustomContainerSetting{.OnViewReady = [&](Ref<Node> row) { AddChoices(row, speeds); }}});
    // The mark is hidden by its alpha and not removed, so the icon is found on options without a
    // mark as well.
    auto isMarked = [&](const std::string& row) {
        return player.top->Child(row + "/trailing_icon")->alpha > 0;
    };
    EXPECT_TRUE(!isMarked("Slow") && isMarked("Fast"));
    player.Tap("Slow");
    EXPECT_TRUE(isMarked("Slow") && !isMarked("Fast"));
    // The first option has no divider and the second one has, which makes a single line between
    // the two.
    EXPECT_TRUE(!player.Sees("Slow/divider") && player.Sees("Fast/divider"));
    player.Wait(0.5f); // until the sound of the tap is loaded
}

TEST_F(SettingPageTest, SingleOptionIsTurnedOnAndOff)
{
    sdk::SettingData<bool> night(sdk::PropertyKey::General("night"), false);
    // The value of the option itself must not matter. For false as well as for true the first tap
    // turns the setting on, the second turns it off, and the mark follows the setting. Each round
    // leaves the setting at false, so both rounds start alike.
    for (bool value : {false, true})
    {
        const sdk::CheckedGroupSetting<bool> group{
            .Items = {{.Title = "Night", .Value = value, .OnTap = Store(night)}}, .SettingData = night};
        Open({sdk::CustomContainerSetting{.OnViewReady = [&](Ref<Node> row) { AddChoices(row, group); }}});
        for (bool expected : {true, false})
        {
            player.Tap("Night");
            EXPECT_EQ(night.Get(), expected) << value;
            EXPECT_EQ(player.top->Child("Night/trailing_icon")->alpha, float(expected)) << value;
        }
    }
    player.Wait(0.5f); // until the sound of the tap is loaded
}

TEST_F(SettingPageTest, CustomRowIsAsHighAsItsContent)
{
    // The row has no height of its own here: the picture that OnViewReady adds is 100 high, and so
    // is the row. Its divider is visible but adds nothing to that.
    Open({Row("row"), sdk::CustomContainerSetting{.Name = "custom", .OnViewReady = [](Ref<Node> row) {
                                                      row->Add("picture")->size = {500, 100};
                                                  }}});
    EXPECT_EQ(player.top->Child("custom")->Area().Size().y, 100);
    EXPECT_TRUE(player.Sees("custom/divider"));
}

TEST_F(SettingPageTest, LongValueLeavesRoomForTheTitle)
{
    const std::string icon = "Assets/Kivo/UI/Bundle/Setting/ic_arrow";
    Open({sdk::EntranceSetting{.Name = "language",
                               .Title = "Language",
                               .EntranceValue = "English (United Kingdom of Great Britain)",
                               .Leading = icon,
                               .Trailing = icon}});
    const Ref<Node> title = Scene::Root().Child("language/texts/txt_title");
    // The title must get at least the width that its text needs. The value is the long text here,
    // so it is the one that has to give way.
    EXPECT_GE(title->Area().Size().x, title->TextSize().x);
}

TEST_F(SettingPageTest, RowsPassUnderTheBarAtItsDivider)
{
    sdk::SettingPage::Create(
        {.AppBarSpec = {.DividerIcon = "white"}, .PageItems = {Row("row")}, .Container = player.top});
    player.Wait(0.1f);
    // The upper edge of the list and the lower edge of the divider must be the same, so rows
    // vanish right at the line, without a gap or an overlap.
    EXPECT_EQ(player.top->Child("list")->WorldArea().max.y,
              player.top->Child("divider_bottom")->WorldArea().min.y);
}

TEST_F(SettingPageTest, PausesThePageBelowIfTheAppReportsItToTheNavigator)
{
    sdk::Navigator& navigator = sdk::Navigator::Instance();
    Ref<UIView> below = App::UI->GetTopUI();
    ASSERT_TRUE(below);
    // Declared before the handler, which captures it by reference and reads it only when the page
    // is closed; by then Create has filled it.
    Ref<sdk::SettingPage> page;
    auto close = [&] {
        // The navigator leaves the page while it still exists, and only then is the node
        // destroyed.
        navigator.Back();
        page->node.Destroy();
    };
    page = sdk::SettingPage::Create({.Container = player.top, .CloseHandler = close});
    // Creating the page is not enough to pause the view below. The app reports the page here and
    // its end in the handler, and that is what pauses and resumes the other view.
    navigator.NavigateTo(page);
    player.Wait(0.2f);
    Ref<sdk::LifecycleController> home = below->node.Get<sdk::LifecycleController>();
    EXPECT_FALSE(home->CurrentLifecycleInfo().IsResumed());
    EXPECT_TRUE(page->Controller()->CurrentLifecycleInfo().IsResumed());
    player.Tap("btn_action");
    player.Wait(0.2f);
    EXPECT_TRUE(home->CurrentLifecycleInfo().IsResumed());
}

TEST_F(SettingPageTest, FooterCanStandAlone)
{
    int taps = 0;
    // No link to terms is given, so that button must not be seen. The handler gets a single tap on
    // the version at once, while the handler of a page is called only after ten.
    Ref<Node> footer = sdk::SettingBuilder::BuildVersion(
        player.top, {.Version = "2.5", .Policy = "Privacy", .PolicyUrl = "https://policy"},
        {.OnClickCheating = [&] { ++taps; }});
    player.Wait(0.1f);
    EXPECT_EQ(footer->Child("txt_version")->text, "2.5");
    EXPECT_FALSE(player.Sees("btn_terms"));
    player.Tap("btn_policy");
    EXPECT_EQ(ThisDevice().openedLink, "https://policy");
    player.Tap("txt_version");
    EXPECT_EQ(taps, 1);
    player.Wait(0.5f); // until the sound of the tap is loaded
}

// A type of setting without an AddRow overload.
struct ColorSetting
{
    std::string Name;
    Value<bool>* Visible = nullptr;
};

TEST_F(SettingPageTest, SkipsRowsWithoutAddRow)
{
    sdk::SettingData<int> choice(0);
    Open({ColorSetting{"color"}, sdk::CheckedGroupSetting<int>{.Name = "choice", .SettingData = choice},
          Row("row")});
    EXPECT_TRUE(player.Sees("row"));
    // The first two items leave nothing behind, not even an empty group, so the container holds
    // one child.
    EXPECT_EQ(player.top->Child("item_container")->Children().size(), 1u);
}

TEST_F(SettingPageTest, PageCanBeDestroyedBeforeItsFirstFrame)
{
    Value<bool> visible(true);
    auto page = sdk::SettingPage::Create({.PageItems = {Row("row", &visible)}, .Container = player.top});
    // Comes without a wait, so the page has not had a frame yet. The value lives longer than the
    // row that follows it, and setting it below must not reach the destroyed page.
    page->node.Destroy();
    visible.Set(false);
    player.Wait(0.1f);
    EXPECT_FALSE(page);
}

TEST_F(SettingPageTest, TenQuickTapsOnTheVersionCallTheCheatHandler)
{
    Open({Row("row")});
    // The pause follows each tap, so it is the distance between the taps of a series.
    auto tap = [&](int times, float pause) {
        for (int i = 0; i < times; ++i)
        {
            player.Tap("txt_version");
            player.Wait(pause);
        }
    };
    tap(9, 0.1f);
    EXPECT_EQ(cheats, 0);
    // The tenth quick tap completes the series. The pause of 6 seconds after it keeps the slow
    // taps below from counting together with these.
    tap(1, 6);
    EXPECT_EQ(cheats, 1);
    // Ten of these taps span 9 * 0.7 = 6.3 seconds, against about 0.9 seconds for the quick ones,
    // so even twenty of them must not call the handler.
    tap(20, 0.7f); // the taps are too slow
    EXPECT_EQ(cheats, 1);
}

} // namespace
} // namespace game
