/*
 * Builds the settings page from its route and keeps its layout and visibility up to date.
 * Initialize stores the route, fills the app bar, turns the items into groups and adds a card for
 * each, then fills the footer. After that the page reacts to events: visibility values show and
 * hide rows and cards, taps on the version are counted, and OnFrame fits the spacer to the height
 * that is left.
 */
#include "sdk/uikit/settings/SettingPage.h"

#include "engine/tasks/Clock.h"
#include "sdk/core/log/Log.h"
#include "sdk/uikit/settings/SettingVersion.h"
#include "sdk/uikit/widgets/Contents.h"
#include <algorithm>

namespace sdk
{

using engine::Format;

static constexpr int CheatTaps = 10;
static constexpr double CheatSeconds = 5;

Ref<SettingPage> SettingPage::Create(SettingPageRoute route)
{
    return KivoAssetManager::GetComponent<SettingPage>(
        "setting/setting_page", route.Container,
        [&](SettingPage& page) { page.Initialize(std::move(route)); });
}

std::vector<GroupSetting> SettingPage::RebuildItems(const std::vector<SettingItem>& items)
{
    std::vector<GroupSetting> groups;
    // The items a, b, group G, c become three groups: {a, b}, G and {c}.
    bool takesRows = false; // the last group was made for single rows
    for (const SettingItem& item : items)
    {
        const auto* row = std::get_if<InseparableSettingItem>(&item);
        if (!row)
            groups.push_back(std::get<GroupSetting>(item));
        else if (takesRows)
            groups.back().Items.push_back(*row);
        else
            groups.push_back({.Items = {*row}});
        // False after a real group, so that a single row that follows starts a new card instead of
        // joining the caller's group.
        takesRows = row;
    }
    return groups;
}

void SettingPage::Initialize(SettingPageRoute route)
{
    // Has to come first, since the steps below read _route instead of the parameter, which is now
    // moved from.
    _route = std::move(route);
    FillAppBar();
    for (const GroupSetting& group : RebuildItems(_route.PageItems))
        AddGroup(group);

    FillSettingVersion(
        _version, _route.AppVersion,
        {_route.CustomPolicyHandler, _route.CustomTermsHandler, [this] { CountVersionTap(); }});
}

void SettingPage::FillAppBar()
{
    const SettingAppBarSpec& spec = _route.AppBarSpec;
    AppBarProps bar{.Title = spec.Title,
                    .TitleColor = spec.TitleColor,
                    .BackgroundPath = spec.BackgroundImg,
                    .DividerIcon = spec.DividerIcon};
    const AppBarAction close{[this] { Close(); }, spec.ActionIcon};
    if (spec.SubPage)
        bar.LeadingAction = close;
    else
        bar.Actions = {close};
    Child<AppBar>("app_bar")->Init(bar);
}

// Hides a group if none of its rows is shown.
static void RefreshGroup(Ref<Node> group)
{
    Ref<Node> rows = group->Child("item_container");
    // The container is tested as well as the rows, because a group's own Visible acts on the
    // container.
    group->Show(rows->Shown() && std::ranges::any_of(rows->Children(), &Node::Shown));
}

// Shows a part of the group while `visible` is true.
static void BindVisibility(Ref<Node> part, Value<bool>* visible, std::string_view kind, Ref<Node> group)
{
    if (visible)
        visible->Connect(part, [=](bool isVisible) {
            part->Show(isVisible);
            RefreshGroup(group);
            Log::I(Format("[SettingPage] Item visibility changed: {0} -> {1}", kind, isVisible));
        });
}

void SettingPage::AddGroup(const GroupSetting& group)
{
    Ref<Node> view = Child("items")->AddTemplate("Resources/setting/group_setting_item");
    ShowText(view->Child("txt_group"), group.Title);
    view->Child("title")->Show(!group.Title.empty());
    Ref<Node> rows = view->Child("item_container");
    for (const InseparableSettingItem& item : group.Items)
    {
        if (!item.Add)
        {
            Log::W(Format("No builder found for item type: {0}", item.Kind));
            continue;
        }
        Ref<Node> row = item.Add(rows);
        row->name = item.Name;
        BindVisibility(row, item.Visible, item.Kind, view);
    }
    // Bound to the container rather than to the view: RefreshGroup sets the view's visibility, so
    // a change of one row could otherwise show a group that its own value hides.
    BindVisibility(rows, group.Visible, "GroupSetting", view);
    // Covers groups without visibility values, for which nothing else calls it. A group that got
    // no rows is hidden here.
    RefreshGroup(view);
}

void SettingPage::Close()
{
    // With a CloseHandler the page doesn't destroy itself.
    _route.CloseHandler ? _route.CloseHandler() : node.Destroy();
}

void SettingPage::CountVersionTap()
{
    const double now = engine::Clock::Real();
    // The window starts at its first tap and doesn't slide. After nine taps from 0 s to 4 s, a tap
    // at 5.5 s counts as the first of a new window.
    if (_versionTaps == 0 || now - _firstVersionTap > CheatSeconds)
    {
        _versionTaps = 0;
        _firstVersionTap = now;
    }
    if (++_versionTaps < CheatTaps)
        return;
    // Reset before the handler runs, so that the next success takes ten new taps.
    _versionTaps = 0;
    Log::I("Cheating[√] : success!");
    if (_route.CustomCheatHandler)
        _route.CustomCheatHandler();
}

// The spacer takes the space that the rows leave, which keeps the footer at the bottom. If they leave none,
// the gaps above and below the footer change places.
void SettingPage::OnFrame(float)
{
    // Subtracting the spacer's present height makes the result independent of the previous frame.
    // With a content of 900, a spacer of 300 and a list of 1000, the rest is 400. Once the spacer
    // has that height, the content is 1000 and the rest is 400 again.
    const float used = _content->Area().Size().y - _spacer->Area().Size().y;
    const float rest = _list->Area().Size().y - used;
    _spacer->SetHeight(std::max(0.f, rest));
    // Starts from the gaps saved at creation. Swapping the current padding in place would turn
    // them around on every frame.
    engine::Edges gaps = _versionGaps;
    if (rest <= 0)
        std::swap(gaps.top, gaps.bottom);
    _version->layout.padding = gaps;
}

} // namespace sdk
