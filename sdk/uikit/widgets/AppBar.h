#pragma once

#include "sdk/uikit/theme/KivoTheme.h"

namespace sdk
{

struct AppBarAction
{
    std::function<void()> OnTap;
    std::string Icon = {}; // a sprite; empty: an arrow back at the start, a cross at the end
};

// A bar over a page: its title, a way back at its start and what can be done at its end. Pictures are
// sprites; what is left out stays as the template has it.
struct AppBarProps
{
    std::string Title;
    std::optional<Color> TitleColor, BackgroundColor;
    std::string BackgroundPath, DividerIcon;
    std::optional<AppBarAction> LeadingAction;
    std::vector<AppBarAction> Actions;
};

// `TopAppBar` of a settings page is one, too.
class AppBar : public KivoUIBase
{
public:
    void Init(const AppBarProps& props); // once
};

} // namespace sdk
