#pragma once

#include "sdk/uikit/settings/SettingPage.h"
#include "sdk/uikit/settings/SettingVersion.h"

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

// Adds only the footer, for the app's own pages. `request` takes precedence over the URLs.
Ref<Node> BuildVersion(Ref<Node> parent, const SettingVersionProps& props,
                       SettingVersionRequest request = {});

} // namespace sdk::SettingBuilder
