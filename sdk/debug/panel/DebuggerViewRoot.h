#pragma once

#include "sdk/debug/panel/OptionRows.h"
#include "sdk/debug/panel/VDialog.h"

namespace sdk
{

// The view of a debug panel: tabs, rows and a dialog over them. The SDK's panel, its log console and the
// game's own panel use it. Its template is ui/debug_panel.
class DebuggerViewRoot : public Component
{
public:
    Signal<const std::string&> TabClicked;
    Signal<> CloseClicked;

    void RefreshTabs(const std::vector<std::string>& tabs, const std::string& current);

    const Ref<OptionRows> Rows = Child<OptionRows>("rows");
    const Ref<VDialog> Dialog = Child<VDialog>("dialog");

private:
    void OnStart() override;
    void OnResize() override;
};

} // namespace sdk
