#pragma once

#include "sdk/uikit/theme/KivoTheme.h"

namespace sdk
{

struct NavigationBarItem
{
    int ID = 0;
    std::string Title, Leading; // Leading: the sprite of its icon
};

// A row of tabs. The selected tab is 1.5 times as wide as the others, and shows its title.
class NavigationBar : public KivoUIBase
{
public:
    static Ref<NavigationBar> Create(Ref<Node> container, const std::vector<NavigationBarItem>& items);

    // ID of the selected tab, at first nullopt. Raised at every tap, also on the selected tab.
    Value<std::optional<int>> Selected;
};

} // namespace sdk
