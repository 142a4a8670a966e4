#include "sdk/uikit/settings/SettingBuilder.h"

#include "engine/host/Device.h"
#include "sdk/uikit/widgets/Contents.h"

namespace sdk
{

static std::function<void()> LinkTo(const std::string& url)
{
    return url.empty() ? std::function<void()>() : [url] { engine::ThisDevice().OpenLink(url); };
}

Ref<SettingPage> SettingBuilder::Build(Ref<Node> parent, const SettingProps& props)
{
    const SettingVersionProps version = props.Version.value_or(SettingVersionProps());
    Ref<SettingPage> page =
        SettingPage::Create({.AppBarSpec = props.AppBar,
                             .PageItems = {props.ItemGroupList.begin(), props.ItemGroupList.end()},
                             .Container = parent,
                             .CustomPolicyHandler = LinkTo(version.PolicyUrl),
                             .CustomTermsHandler = LinkTo(version.TermsOfServiceUrl),
                             .AppVersion = version.Version});
    if (!page)
        return page;
    page->node.Child("version_container")->Show(props.Version.has_value());
    ShowText(page->node.Child("btn_policy"), version.Policy);
    ShowText(page->node.Child("btn_terms"), version.TermsOfService);
    return page;
}

} // namespace sdk
