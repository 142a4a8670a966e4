#include "sdk/uikit/widgets/AppBar.h"

#include "sdk/uikit/widgets/Contents.h"
#include <algorithm>

namespace sdk
{

void AppBar::Init(const AppBarProps& props)
{
    Ref<Node> title = Child("txt_page_title");
    ShowText(title, props.Title);
    title->font.color = props.TitleColor.value_or(title->font.color);
    Ref<Node> background = Child("bar_background");
    if (props.BackgroundColor)
    {
        background->sprite = "white";
        background->color = *props.BackgroundColor;
    }
    SetIconToImage(props.BackgroundPath, background);
    ShowSprite(Child("divider_bottom"), props.DividerIcon);

    auto fill = [this](Ref<Node> button, const AppBarAction& action) {
        button->Show(bool(action.OnTap));
        SetIconToImage(action.Icon, button);
        if (action.OnTap)
            AddButtonListener(button, this, action.OnTap);
    };
    Ref<Node> leading = Child("btn_leading"), prototype = Child("btn_action");
    leading->Hide();
    if (props.LeadingAction)
        fill(leading, *props.LeadingAction);
    for (size_t i = 0; i < props.Actions.size(); ++i)
    {
        Ref<Node> button = i == 0 ? prototype : prototype->Copy();
        fill(button, props.Actions[i]);
        if (i > 0)
            button->name = engine::Format("btn_action_{0}", i + 1);
    }
    const auto buttons =
        std::ranges::count_if(props.Actions, [](auto& action) { return bool(action.OnTap); });
    if (buttons > 1) // the title leaves room for one
    {
        const float width = float(buttons - 1) * (prototype->size.x + Child("action")->layout.spacing);
        title->size.x -= width;
        title->position.x -= width / 2;
    }
}

} // namespace sdk
