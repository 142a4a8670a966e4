#pragma once

#include "sdk/uikit/settings/SettingPage.h"

// Builds a SettingPage from groups of rows only, with an optional footer.
namespace sdk::SettingBuilder
{

struct SettingVersionProps
{
    std::string Version;                      // empty: the app's version
    std::string Policy, TermsOfService;       // labels of the links
    std::string PolicyUrl, TermsOfServiceUrl; // empty: the URLs in AppDetails
};

struct SettingProps
{
    SettingAppBarSpec AppBar;
    std::vector<GroupSetting> ItemGroupList;
    std::optional<SettingVersionProps> Version; // nullopt: no footer
};

Ref<SettingPage> Build(Ref<Node> parent, const SettingProps& props);

} // namespace sdk::SettingBuilder
