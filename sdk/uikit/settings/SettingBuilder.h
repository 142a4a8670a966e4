#pragma once

#include "sdk/uikit/settings/SettingPage.h"

// The settings page for apps that describe it by its groups alone, and may have no foot. `ItemGroupProps`
// are groups; `NormalEntranceProps` and `SwitchEntranceProps` are the rows of SettingItem.h.
namespace sdk::SettingBuilder
{

struct SettingVersionProps
{
    std::string Version;                      // empty: that of the app
    std::string Policy, TermsOfService;       // what the links say
    std::string PolicyUrl, TermsOfServiceUrl; // where they lead; empty: to the web pages of the app
};

struct SettingProps
{
    SettingAppBarSpec AppBar;
    std::vector<GroupSetting> ItemGroupList;
    std::optional<SettingVersionProps> Version; // none: there is no foot
};

Ref<SettingPage> Build(Ref<Node> parent, const SettingProps& props);

} // namespace sdk::SettingBuilder
