#pragma once

#include "sdk/core/lifecycle/LifecycleController.h"
#include "sdk/core/navigation/Navigator.h"
#include "sdk/uikit/settings/SettingItem.h"
#include "sdk/uikit/widgets/AppBar.h"

namespace sdk
{

struct SettingAppBarSpec
{
    std::string Title;
    std::optional<Color> TitleColor;
    std::string BackgroundImg, DividerIcon, ActionIcon; // sprites; see AppBarProps
    bool SubPage = false; // a back button at the start instead of a close button at the end
};

struct SettingPageRoute
{
    SettingAppBarSpec AppBarSpec;
    std::vector<SettingItem> PageItems;
    Ref<Node> Container;                      // parent node, which the page fills
    std::function<void()> CloseHandler;       // closes the page; empty: it is destroyed
    std::function<void()> CustomCheatHandler; // called after ten taps on the version within 5 s
    std::function<void()> CustomPolicyHandler, CustomTermsHandler; // empty: open the URLs in AppDetails
    std::string AppVersion;                                        // empty: the app's version
};

// A full-screen settings page: an app bar, cards with rows, and a footer with the version and two links. The
// footer is at the bottom of the screen, or scrolls with the rows if there isn't enough space.
//     SwitchSetting music{.Name = "music", .EnabledTitle = "Music", .SettingData = settings.Music};
//     EntranceSetting about{.Name = "about", .Title = "About", .OnTap = OpenAbout};
//     SettingPage::Create({.PageItems = {music, about}, .Container = page});
// The screen around it handles the back key. Its colors and styles are those of the current KivoTheme. An app
// without game::UIKit can pass the page to Navigator::NavigateTo, which pauses the page below. Then
// CloseHandler has to call Navigator::Back and to destroy the page.
class SettingPage : public Component, public INavigable
{
public:
    static Ref<SettingPage> Create(SettingPageRoute route);

    sdk::RoutePath RoutePath() const override { return sdk::RoutePath("setting"); }
    Ref<LifecycleController> Controller() override { return _controller; }

    // Puts adjacent rows without a group into a common group.
    static std::vector<GroupSetting> RebuildItems(const std::vector<SettingItem>& items);

private:
    void Initialize(SettingPageRoute route);
    void FillAppBar();
    void AddGroup(const GroupSetting& group);
    void Close();
    void CountVersionTap();
    void OnResize() override { OnFrame(0); }
    void OnFrame(float) override;

    SettingPageRoute _route;
    const Ref<Node> _list = Child("list"), _content = Child("content"), _spacer = Child("spacer");
    const Ref<Node> _version = Child("version_container");
    const engine::Edges _versionGaps = _version->layout.padding;
    const Ref<LifecycleController> _controller = node.Add<LifecycleController>();
    int _versionTaps = 0;
    double _firstVersionTap = 0;
};

} // namespace sdk
