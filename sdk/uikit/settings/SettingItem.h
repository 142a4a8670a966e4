#pragma once

#include "framework/adaptation/ReverseRoot.h"
#include "sdk/core/storage/SettingData.h"
#include "sdk/uikit/UsingEngine.h"
#include <variant>

// The rows of a settings page. Texts can be translation keys, icons are sprites; empty ones are hidden. A
// row's node is named after its Name. Settings and `Visible` must outlive the page.
namespace sdk
{

// What a switch turns on and off: a stored setting, or a value that is not stored.
struct SwitchData
{
    SwitchData(SettingData<bool>& setting)
        : State(setting.Observe()), Set([&setting](bool isOn) { setting.Set(isOn); })
    {
    }
    SwitchData(Value<bool>& value) : State(value), Set([&value](bool isOn) { value.Set(isOn); }) {}

    Value<bool>& State;
    std::function<void(bool isOn)> Set;
};

// A row with a switch. It also follows changes by other code.
struct SwitchSetting
{
    std::string Name;
    std::string EnabledTitle, DisabledTitle; // DisabledTitle empty: EnabledTitle is used for both states
    std::string EnabledSummary, DisabledSummary;
    std::string Leading;
    SwitchData SettingData;
    std::function<bool(bool isOn)> OnChanged; // called before a tap changes the setting; false rejects it
    Value<bool>* Visible = nullptr;
};

// A row that opens something when it is tapped.
struct EntranceSetting
{
    std::string Name;
    std::string Title, Summary, EntranceValue;
    std::string Leading, Trailing;
    std::function<void()> OnTap;
    Value<bool>* Visible = nullptr;
};

// A row with custom content, exactly as high as this content.
struct CustomContainerSetting
{
    std::string Name;
    std::function<void(Ref<Node> row)> OnViewReady;
    Value<bool>* Visible = nullptr;
};

// An option to select.
template <class T> struct CheckedItem
{
    std::string Title;
    T Value{};
    std::string Leading, Summary, Description;
    std::function<Future<bool>(T value)> OnTap; // changes the setting
};

// Options of which one is selected. A single option for a bool setting is a check box instead: each tap calls
// OnTap with the opposite of the setting, whatever the item's Value. SettingPage skips such a group with a
// warning: add its rows with AddChoices to a page of the app, or to a row of the SettingPage:
//     CustomContainerSetting{.Name = "light", .OnViewReady = [=](Ref<Node> row) { AddChoices(row, light); }}
template <class T> struct CheckedGroupSetting
{
    std::string Name;
    std::vector<CheckedItem<T>> Items;
    sdk::SettingData<T>& SettingData;
    bool UseDivider = false;
    Value<bool>* Visible = nullptr;
};

// ---------------------------------------------------------------- adding rows to a page

// Each adds the item's row to a card. The row of a switch follows its setting.
Ref<Node> AddRow(Ref<Node> card, const SwitchSetting& item);
Ref<Node> AddRow(Ref<Node> card, const EntranceSetting& item);
Ref<Node> AddRow(Ref<Node> card, const CustomContainerSetting& item);

// For AddChoices: makes a single option one that is marked while the setting is on.
CheckedItem<bool> AsCheckBox(const CheckedItem<bool>& item, SettingData<bool>& setting);

// Adds a row for each option, with a check mark while the setting has its value.
template <class T> void AddChoices(Ref<Node> card, const CheckedGroupSetting<T>& group)
{
    std::vector<CheckedItem<T>> items = group.Items;
    if constexpr (std::is_same_v<T, bool>)
        if (items.size() == 1)
            items = {AsCheckBox(items[0], group.SettingData)};
    for (const CheckedItem<T>& item : items)
    {
        auto choose = [item] {
            if (item.OnTap)
                item.OnTap(item.Value);
        };
        Ref<Node> row = AddRow(card, EntranceSetting{.Title = item.Title,
                                                     .Summary = item.Summary,
                                                     .EntranceValue = item.Description,
                                                     .Leading = item.Leading,
                                                     .Trailing = "Assets/Kivo/UI/Bundle/Setting/ic_check",
                                                     .OnTap = choose});
        row->name = item.Title;
        row->Child("divider")->Show(group.UseDivider && &item != &items.front());
        Ref<Node> mark = row->Child("trailing_icon");
        mark->Add<game::KeepReverseWhenAdded>();
        group.SettingData.Observe().Connect(row, [mark, value = item.Value](const T& selected) {
            mark->alpha = selected == value; // keeps its place in the row
        });
    }
}

// A row of any type: one of the above, or an app's own type with Name, Visible and an AddRow function.
struct InseparableSettingItem
{
    template <class Item>
        requires requires(Item item) { item.Name, item.Visible; }
    InseparableSettingItem(Item item)
        : Kind(engine::ClassName<Item>()), Name(item.Name), Visible(item.Visible)
    {
        if constexpr (requires(Ref<Node> card) { AddRow(card, item); })
            Add = [item](Ref<Node> card) { return AddRow(card, item); };
    }

    std::string_view Kind;
    std::string Name;
    Value<bool>* Visible;
    std::function<Ref<Node>(Ref<Node> card)> Add; // empty if there is no AddRow function
};

// A card with rows, and an optional title above it.
struct GroupSetting
{
    std::string Title;
    std::vector<InseparableSettingItem> Items;
    Value<bool>* Visible = nullptr;
};

using SettingItem = std::variant<InseparableSettingItem, GroupSetting>;

} // namespace sdk
