#include "sdk/debug/panel/DebuggerViewRoot.h"

#include "engine/host/Device.h"

namespace sdk
{

void DebuggerViewRoot::OnStart()
{
    AddButtonListener(Child("bar/btn_close"), this, [this] { CloseClicked(); });
    node.backKey.Connect(this, [this] { CloseClicked(); });
}

// Keeps the panel within the safe area. Its template leaves enough room for most notches already.
void DebuggerViewRoot::OnResize()
{
    constexpr float FreeInTemplate = 96;
    const engine::Edges& insets = engine::ThisDevice().safeArea;
    const float unit = engine::ThisDevice().UnitsPerPixel();
    const float side = std::max(insets.left, insets.right) * unit; // the panel may be mirrored
    const float top = std::max(0.f, insets.top * unit - FreeInTemplate);
    Child("panel")->SetMargins({side, insets.bottom * unit, side, top});
}

void DebuggerViewRoot::RefreshTabs(const std::vector<std::string>& tabs, const std::string& current)
{
    constexpr Color Purple{1, 0.0196f, 0.654f, 0.788f};
    const Ref<Node> bar = Child("tabs");
    for (const Ref<Node>& tab : bar->Children())
        tab->Destroy();
    for (const std::string& name : tabs)
    {
        Ref<Node> tab = bar->AddTemplate("Resources/ui/debug_tab");
        tab->name = "tab_" + name;
        tab->text = name;
        if (name == current)
            tab->color = Purple;
        AddButtonListener(tab, this, [this, name] { TabClicked(name); });
    }
}

} // namespace sdk
