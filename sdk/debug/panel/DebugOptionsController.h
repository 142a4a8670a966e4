#pragma once

#include "engine/core/Service.h"
#include "sdk/debug/monitor/AdStatusMonitorView.h"
#include "sdk/debug/panel/DebuggerViewRoot.h"

namespace sdk
{

// The developers' panel: tabs of rows that anybody may add, by a path "Tab/Option". What stands behind the
// first slash is the option's name; without a path it is "Tab/Opt". Rows are kept, nodes come and go with the
// panel.
class DebugOptionsController : public engine::Service
{
public:
    static DebugOptionsController& Instance() { return engine::The<DebugOptionsController>(); }

    // A row that is there already, and has nothing in it yet either, is an error: the new one isn't shown.
    std::shared_ptr<OptionModel> AddOption(const std::string& uri, StringValueDelegate content = {},
                                           std::function<void()> clickHandler = {});
    std::shared_ptr<OptionModel> AddOption(const std::string& uri, const std::string& content,
                                           std::function<void()> clickHandler = {});
    bool DeleteOption(const std::string& uri); // the first of that name
    bool DeleteTable(const std::string& tabName);

    // Either the panel or the monitor is open, or none.
    void ShowOptions(std::string tabName = ""); // the first tab
    void ShowMonitor();
    void HideMonitor();
    void CloseAll();
    Value<bool> IsVisible;                                        // any of them
    const std::string& CurTabName() const { return _curTabName; } // empty: the panel is closed

    // Before a tab is shown its rows can be made anew.
    Signal<const std::string&> BeforeTabPageRender, OnTabClosed;
    Signal<> OnClosed;
    void RefreshCurrentPage();

    Ref<VDialog> Dialog() const; // only while the panel is open

private:
    struct Tab
    {
        std::string name;
        OptionRows::Models rows; // a tab without rows isn't shown, but keeps its place
    };
    Tab* Find(const std::string& name);
    void HideOptions();

    std::vector<Tab> _tabs;
    std::string _curTabName;
    Ref<DebuggerViewRoot> _root;
    Ref<AdStatusMonitorView> _monitor;
};

} // namespace sdk
