#pragma once

#include "sdk/uikit/theme/KivoTheme.h"

namespace sdk
{

struct NavigationBarItem
{
    int ID = 0;
    std::string Title, Leading; // Leading: the sprite of its icon
};

// A row of tabs. The open one is half as wide again, and shows its title, too.
class NavigationBar : public KivoUIBase
{
public:
    static Ref<NavigationBar> Create(Ref<Node> container, const std::vector<NavigationBarItem>& items);

    Value<std::optional<int>> Selected; // an ID, at first none; told at every tap, also on the open tab
};

} // namespace sdk
