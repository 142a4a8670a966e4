#include "sdk/uikit/widgets/AppBar.h"

#include "sdk/uikit/widgets/Contents.h"

namespace sdk
{

void AppBar::Init(const AppBarProps& props)
{
    Ref<Node> title = Child("txt_page_title");
    ShowText(title, props.Title);
    title->font.color = props.TitleColor.value_or(title->font.color);
    Ref<Node> background = Child("bar_background");
    background->color = props.BackgroundColor.value_or(background->color);
    SetIconToImage(props.BackgroundPath, background);
    ShowSprite(Child("divider_bottom"), props.DividerIcon);

    auto fill = [this](Ref<Node> button, const AppBarAction& action) {
        button->Show();
        SetIconToImage(action.Icon, button);
        AddButtonListener(button, this, action.OnTap);
    };
    Ref<Node> leading = Child("btn_leading"), prototype = Child("btn_action");
    leading->Hide();
    if (props.LeadingAction)
        fill(leading, *props.LeadingAction);
    const float actionWidth = prototype->size.x + Child("action")->layout.spacing;
    for (size_t i = 0; i < props.Actions.size(); ++i)
    {
        Ref<Node> button = i == 0 ? prototype : prototype->Copy();
        fill(button, props.Actions[i]);
        if (i == 0) // the title leaves room for one
            continue;
        button->name = engine::Format("btn_action_{0}", i + 1);
        title->size.x -= actionWidth;
        title->position.x -= actionWidth / 2;
    }
}

} // namespace sdk
