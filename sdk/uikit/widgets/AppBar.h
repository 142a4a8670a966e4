#pragma once

#include "sdk/uikit/theme/KivoTheme.h"

namespace sdk
{

struct AppBarAction
{
    std::function<void()> OnTap; // empty: the button is hidden
    std::string Icon = {};       // sprite; empty: the template's back arrow or close icon
};

// Contents of an AppBar. Images are sprites. An empty title or divider is hidden; other empty members keep
// what the template has.
struct AppBarProps
{
    std::string Title;
    std::optional<Color> TitleColor, BackgroundColor;
    std::string BackgroundPath, DividerIcon;
    std::optional<AppBarAction> LeadingAction;
    std::vector<AppBarAction> Actions;
};

// The bar at the top of a page: a title, an optional button at the start, and action buttons at the end.
class AppBar : public KivoUIBase
{
public:
    void Init(const AppBarProps& props); // call it only once

private:
    void Fill(Ref<Node> button, const AppBarAction& action);
    void AddActions(const std::vector<AppBarAction>& actions);
};

} // namespace sdk
