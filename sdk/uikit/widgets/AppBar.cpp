/*
 * Fills an app bar from its props: title, background and divider, then the leading button and the
 * actions. Both kinds of button go through Fill, which shows only those with a tap handler. The
 * title is narrowed last, by the number of buttons that are really visible.
 */
#include "sdk/uikit/widgets/AppBar.h"

#include "sdk/uikit/widgets/Contents.h"
#include <algorithm>

namespace sdk
{

void AppBar::Init(const AppBarProps& props)
{
    Ref<Node> title = Child("txt_page_title");
    ShowText(title, props.Title);
    // Without a TitleColor, the title keeps the color it already has.
    title->font.color = props.TitleColor.value_or(title->font.color);
    Ref<Node> background = Child("bar_background");
    if (props.BackgroundColor)
    {
        background->sprite = "white";
        background->color = *props.BackgroundColor;
    }
    SetIconToImage(props.BackgroundPath, background);
    ShowSprite(Child("divider_bottom"), props.DividerIcon);

    Ref<Node> leading = Child("btn_leading");
    // Hidden first, since Fill runs only if there is a leading action.
    leading->Hide();
    if (props.LeadingAction)
        Fill(leading, *props.LeadingAction);
    AddActions(props.Actions);
}

void AppBar::Fill(Ref<Node> button, const AppBarAction& action)
{
    button->Show(bool(action.OnTap));
    SetIconToImage(action.Icon, button);
    if (action.OnTap)
        AddButtonListener(button, this, action.OnTap);
}

void AppBar::AddActions(const std::vector<AppBarAction>& actions)
{
    Ref<Node> prototype = Child("btn_action");
    for (size_t i = 0; i < actions.size(); ++i)
    {
        // The template's own button serves the first action and is copied for the others, whose
        // names start at "btn_action_2".
        Ref<Node> button = i == 0 ? prototype : prototype->Copy();
        Fill(button, actions[i]);
        if (i > 0)
            button->name = engine::Format("btn_action_{0}", i + 1);
    }
    // Actions without OnTap are hidden by Fill and take no room from the title.
    const auto buttons = std::ranges::count_if(actions, [](auto& action) { return bool(action.OnTap); });
    if (buttons > 1) // the title leaves room for one
    {
        Ref<Node> title = Child("txt_page_title");
        // With three buttons, a button width of 40 and a spacing of 10, the title loses 2 * 50 =
        // 100. It also moves left by 50, so that the room is gained on the side of the actions.
        const float width = float(buttons - 1) * (prototype->size.x + Child("action")->layout.spacing);
        title->size.x -= width;
        title->position.x -= width / 2;
    }
}

} // namespace sdk
