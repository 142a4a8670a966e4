/*
 * Turns row descriptions into nodes: each AddRow instantiates a template in the given card, fills
 * its children by name and returns the row, so that the caller can name it and bind its
 * visibility. A switch row is driven by its state: a tap only writes the opposite value through
 * SwitchData, and the connection to State redraws the row, so taps and changes by other code take
 * the same path.
 */
#include "sdk/uikit/settings/SettingItem.h"

#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/uikit/settings/ItemTouchFeedback.h"
#include "sdk/uikit/widgets/Contents.h"

namespace sdk
{

using engine::Format;

static void FillSwitch(Ref<Node> row, const SwitchSetting& item, bool isOn)
{
    // An empty disabled text falls back to the enabled one, for the summary as well as for the
    // title.
    auto ofState = [isOn](const std::string& enabled, const std::string& disabled) {
        return isOn || disabled.empty() ? enabled : disabled;
    };
    ShowText(row->Child("txt_title"), ofState(item.EnabledTitle, item.DisabledTitle));
    ShowText(row->Child("txt_summary"), ofState(item.EnabledSummary, item.DisabledSummary));
    row->Child("img_switch_on")->Show(isOn);
    row->Child("img_switch_off")->Show(!isOn);
}

Ref<Node> AddRow(Ref<Node> card, const SwitchSetting& item)
{
    Ref<Node> row = card->AddTemplate("Resources/setting/switch_setting_item");
    ShowSprite(row->Child("leading_icon"), item.Leading);
    Ref<ItemTouchFeedback> feedback = row->Get<ItemTouchFeedback>();
    // The item is copied into the lambda, but its State still refers to the caller's setting.
    item.SettingData.State.Connect(feedback, [=](bool isOn) { FillSwitch(row, item, isOn); });
    auto change = [item] {
        // The wanted value, not the present one: while the setting is on, a tap passes false to
        // OnChanged. If that returns false, nothing is written and the row keeps its look.
        const bool isOn = !item.SettingData.State.Get(), isAccepted = !item.OnChanged || item.OnChanged(isOn);
        Log::I(Format("SwitchSettingItemView: OnSwitchChanged:{0} shouldChange: {1}", isOn, isAccepted));
        if (isAccepted)
            item.SettingData.Set(isOn);
    };
    AddButtonListener(row, feedback, change, {.effectType = BtnEffectType::None});
    return row;
}

Ref<Node> AddRow(Ref<Node> card, const EntranceSetting& item)
{
    Ref<Node> row = card->AddTemplate("Resources/setting/entrance_setting_item");
    ShowText(row->Child("txt_title"), item.Title);
    ShowText(row->Child("txt_summary"), item.Summary);
    ShowText(row->Child("txt_value"), item.EntranceValue);
    ShowSprite(row->Child("leading_icon"), item.Leading);
    ShowSprite(row->Child("trailing_icon"), item.Trailing);
    // Without OnTap the row gets no listener and only displays its texts.
    if (item.OnTap)
        AddButtonListener(row, row->Get<ItemTouchFeedback>(), item.OnTap,
                          {.effectType = BtnEffectType::None});
    return row;
}

Ref<Node> AddRow(Ref<Node> card, const CustomContainerSetting& item)
{
    Ref<Node> row = card->AddTemplate("Resources/setting/custom_setting_item");
    if (item.OnViewReady)
        item.OnViewReady(row->Child("content"));
    return row;
}

CheckedItem<bool> AsCheckBox(const CheckedItem<bool>& item, SettingData<bool>& setting)
{
    CheckedItem<bool> box = item;
    // AddChoices marks a row while the setting equals its Value, so true ties the mark to "on".
    box.Value = true;
    // The setting is read at the time of the tap, so it is held by reference: if it is on then,
    // onTap gets false.
    if (item.OnTap)
        box.OnTap = [&setting, onTap = item.OnTap](bool) { return onTap(!setting.Get()); };
    return box;
}

} // namespace sdk
