#pragma once

#include "engine/tree/Service.h"
#include "sdk/debug/monitor/AdStatusMonitorView.h"
#include "sdk/debug/panel/DebuggerViewRoot.h"

namespace sdk
{

// The debug panel: tabs of rows, which any code can add under a path "Tab/Option". The path is split at its
// first slash; without one it stands for "Tab/Opt". Rows are kept; nodes exist only while the panel is open.
// The SDK adds its own tabs when the panel first opens: an app can delete them from then on.
class DebugOptionsController : public engine::Service
{
public:
    static DebugOptionsController& Instance() { return engine::The<DebugOptionsController>(); }

    // Returns the new row, so that the caller can add to it. If a row of that name without items exists
    // already, logs an error and doesn't show the new one.
    std::shared_ptr<OptionModel> AddOption(const std::string& uri, StringValueDelegate content = {},
                                           std::function<void()> clickHandler = {});
    std::shared_ptr<OptionModel> AddOption(const std::string& uri, const std::string& content,
                                           std::function<void()> clickHandler = {});
    bool DeleteOption(const std::string& uri); // the first row of that name; false: there is none
    bool DeleteTable(const std::string& tabName);

    // At most one of the panel and the monitor is open.
    void ShowOptions(std::string tabName = ""); // empty: the first tab, "Info"
    void ShowMonitor();
    void HideMonitor();
    void CloseAll();
    Value<bool> IsVisible;                                        // whether the panel or the monitor is open
    const std::string& CurTabName() const { return _curTabName; } // empty: the panel is closed

    // Raised with a tab's name: before it is shown, so that its rows can be rebuilt, and when another one is
    // selected instead.
    Signal<const std::string&> BeforeTabPageRender, OnTabClosed;
    Signal<> OnClosed;
    void RefreshCurrentPage();

    Ref<VDialog> Dialog() const; // null while the panel is closed

private:
    struct Tab
    {
        std::string name;
        bool exists = false; // a removed tab isn't shown, but keeps its place
        OptionRows::Models rows = {};
    };
    Tab* Find(const std::string& name);
    void SelectTab(const std::string& name);
    void HideOptions();

    std::vector<Tab> _tabs{{"Info"}, {"Account"}, {"Ads"}, {"Remote"}}; // those of the SDK come first
    std::string _curTabName;
    Ref<DebuggerViewRoot> _root;
    Ref<AdStatusMonitorView> _monitor;
    Vec2 _monitorPosition; // when it was last closed
    Vec2 _monitorScreen;   // size of the screen, in pixels, when it was last opened
};

} // namespace sdk
