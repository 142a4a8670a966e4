#pragma once

#include "sdk/core/storage/SettingData.h"
#include "sdk/uikit/Names.h"
#include <variant>

// What a settings page shows, from top to bottom. Texts are what the player reads or their keys, icons are
// paths of sprites; what is left empty isn't there. A row's node has its Name. Whatever a pointer leads to
// belongs to a service, or to somebody else who outlives the page.
namespace sdk
{

// Shows and changes a setting; who else changes it moves the switch, too. `SoundSwitchSetting` and its
// sisters are on those of KivoSettings.
struct SwitchSetting
{
    std::string Name;
    std::string EnabledTitle, DisabledTitle; // without the second the first holds for both
    std::string EnabledSummary, DisabledSummary;
    std::string Leading;
    sdk::SettingData<bool>* SettingData = nullptr;
    std::function<bool(bool isOn)> OnChanged; // after a tap, before the setting changes; false refuses
    Value<bool>* Visible = nullptr;
};

// Leads somewhere.
struct EntranceSetting
{
    std::string Name;
    std::string Title, Summary, EntranceValue;
    std::string Leading, Trailing;
    std::function<void()> OnTap;
    Value<bool>* Visible = nullptr;
};

// A row that is as high as what its host puts into it, now or whenever a value changes. It is `WidgetSetting`
// and `StreamSetting`.
struct CustomContainerSetting
{
    std::string Name;
    std::function<void(Ref<Node> row)> OnViewReady;
    Value<bool>* Visible = nullptr;
};

// Choices, for the app's own pages: no settings page shows them.
template <class T> struct CheckedItem
{
    std::string Title;
    T Value{};
    std::string Leading, Summary, Description;
    std::function<Later<bool>(T value)> OnTap;
};

struct CheckedSetting
{
    std::string Name;
    std::string Title, Leading, Summary, Description;
    sdk::SettingData<bool>* SettingData = nullptr;
    sdk::Value<bool>* Visible = nullptr;
};

// One of several, on this page, `OrientationCheckedSetting`, or on one of its own,
// `CheckedGroupPageSetting`.
template <class T> struct CheckedGroupSetting
{
    std::string Name;
    std::string Title, Leading, Summary, PageTitle;
    std::vector<CheckedItem<T>> Items;
    sdk::SettingData<T>* SettingData = nullptr;
    bool UseDivider = false;
    sdk::Value<bool>* Visible = nullptr;
};

// ---------------------------------------------------------------- how they come on a page

// Each adds its row to a card, and lets it follow what it shows.
Ref<Node> AddRow(Ref<Node> card, const SwitchSetting& item);
Ref<Node> AddRow(Ref<Node> card, const EntranceSetting& item);
Ref<Node> AddRow(Ref<Node> card, const CustomContainerSetting& item);

// Any of these, or a kind of the app's own that has a Name, a Visible, and an AddRow beside it.
struct InseparableSettingItem
{
    template <class Item>
        requires requires(Item item) { item.Name, item.Visible; }
    InseparableSettingItem(Item item)
        : Kind(engine::detail::ClassName<Item>()), Name(item.Name), Visible(item.Visible)
    {
        if constexpr (requires(Ref<Node> card) { AddRow(card, item); })
            Add = [item](Ref<Node> card) { return AddRow(card, item); };
    }

    std::string_view Kind;
    std::string Name;
    Value<bool>* Visible;
    std::function<Ref<Node>(Ref<Node> card)> Add; // none: there is no AddRow
};

// Rows on a card of their own.
struct GroupSetting
{
    std::string Title;
    std::vector<InseparableSettingItem> Items;
    Value<bool>* Visible = nullptr;
};

using SettingItem = std::variant<InseparableSettingItem, GroupSetting>;

} // namespace sdk
