#pragma once

#include "engine/core/Color.h"
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// What a developers' panel shows: rows, each with a name, a text, and things to press. They are plain data;
// the panel makes nodes of them when it opens.
namespace sdk
{

using StringValueDelegate = std::function<std::string()>; // asked each time the row is shown

// The things in a row, in the order in which they were added. Name is that of the node.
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
    std::shared_ptr<std::string> Content; // what the developer has typed so far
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

// Of a text in a row; what isn't set stays as the template has it.
struct VLabelStyle
{
    std::optional<float> FontSize;
    std::optional<bool> IsBold;
    std::optional<engine::Color> Color;
    std::optional<engine::Vec2> Alignment; // 0, 0 is the lower left
};

// One row. Those who add it keep it as its handle, and may go on filling it.
struct OptionModel
{
    std::string OptName; // <color=#88ff00>..</color> works here, too
    StringValueDelegate ContentDel;
    std::function<void()> SelfClickHandler; // then the whole row is one button that says the content
    StringValueDelegate DetailsDel;         // a second line
    std::function<void()> DetailsIconClickHandler;
    std::string DetailsIconSprite; // none: the usual one
    std::vector<OptionItemData> Items;
    VLabelStyle TitleStyle, ContentStyle, DetailsStyle;

    OptionModel& AddButton(std::string label, std::function<void()> onClicked);
    OptionModel& AddCopyButton(std::function<void()> onClicked = {}); // first copies the content
    OptionModel& AddInput(std::shared_ptr<std::string> content);
    OptionModel& SetDetails(StringValueDelegate details, std::function<void()> onIconClicked = {});
};

} // namespace sdk
