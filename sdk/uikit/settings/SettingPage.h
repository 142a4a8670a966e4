#pragma once

#include "sdk/uikit/settings/SettingItem.h"
#include "sdk/uikit/widgets/AppBar.h"

namespace sdk
{

struct SettingAppBarSpec
{
    std::string Title;
    std::optional<Color> TitleColor;
    std::string BackgroundImg, DividerIcon, ActionIcon; // sprites; without them the template's own
    bool SubPage = false;                               // the way back is at the start of the bar
};

struct SettingPageRoute
{
    SettingAppBarSpec AppBarSpec;
    std::vector<SettingItem> PageItems;
    Ref<Node> Container;                                           // what the page fills
    std::function<void()> CloseHandler;                            // without it the page only ends
    std::function<void()> CustomCheatHandler;                      // after ten quick taps on the version
    std::function<void()> CustomPolicyHandler, CustomTermsHandler; // otherwise the app's own web pages open
    std::string AppVersion;                                        // empty: that of the app
};

// A whole screen of settings: a bar, cards with rows, and at its foot the version and two links. When the
// rows need the room, the foot scrolls with them.
class SettingPage : public Component
{
public:
    static Ref<SettingPage> Create(SettingPageRoute route);

    // Neighbours without a group of their own share one.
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
    int _versionTaps = 0;
    double _firstVersionTap = 0;
};

} // namespace sdk
