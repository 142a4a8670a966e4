#pragma once

#include "engine/values/Color.h"
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// The data model of a debug panel: rows with a name, a text and controls. The panel turns it into nodes.
namespace sdk
{

using StringValueDelegate = std::function<std::string()>; // called each time the row is shown

// The controls of a row, such as buttons and text fields. Name becomes the name of the control's node.
struct OptionButtonData
{
    std::string Label;
    std::function<void()> OnClicked;
    std::string Name = "button";
};
struct OptionLabelData
{
    StringValueDelegate Content;
    std::string Name = "label";
};
struct OptionInputData
{
    std::shared_ptr<std::string> Content; // updated with each typed letter
    std::function<void(const std::string& content)> OnInputSubmit;
    std::string Name = "input";
};
struct OptionToggleData
{
    std::function<bool()> Getter;
    std::function<void(bool isOn)> Setter;
    std::string Name = "toggle";
};
struct OptionIconData
{
    std::string IconSprite;
    std::function<void()> OnClicked;
    std::string Name = "icon";
};
using OptionItemData =
    std::variant<OptionButtonData, OptionLabelData, OptionInputData, OptionToggleData, OptionIconData>;

// The style of a text in a row. Values that aren't set are those of the template.
struct VLabelStyle
{
    std::optional<float> FontSize;
    std::optional<bool> IsBold;
    std::optional<engine::Color> Color;
    std::optional<engine::Vec2> Alignment; // 0, 0 is the lower left
};

// One row. The code that adds it can keep the pointer and change the row later.
struct OptionModel
{
    std::string OptName; // may be rich text: <color=#88ff00>..</color>
    StringValueDelegate ContentDel;
    std::function<void()> SelfClickHandler; // if set, the whole row is a button labeled with the content
    StringValueDelegate DetailsDel;         // a second line
    std::function<void()> DetailsIconClickHandler;
    std::string DetailsIconSprite; // empty: the default icon
    std::vector<OptionItemData> Items;
    VLabelStyle TitleStyle, ContentStyle, DetailsStyle;

    OptionModel& AddButton(std::string label, std::function<void()> onClicked);
    OptionModel& AddCopyButton(std::function<void()> onClicked = {}); // copies the content, calls onClicked
    OptionModel& AddInput(std::shared_ptr<std::string> content);
    OptionModel& SetDetails(StringValueDelegate details, std::function<void()> onIconClicked = {});
};

} // namespace sdk
