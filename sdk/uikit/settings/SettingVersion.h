#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// What the taps on a version block do.
struct SettingVersionRequest
{
    std::function<void()> OnClickPolicy, OnClickTerms; // empty: open the URLs in AppDetails
    std::function<void()> OnClickCheating;             // each tap on the version
};

// Fills the template setting/setting_version: the version and two links. `version` empty: the app's version.
void FillSettingVersion(Ref<Node> block, const std::string& version, const SettingVersionRequest& request);

} // namespace sdk
