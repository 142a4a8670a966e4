/*
 * Assembles the settings page, or only its version block, from plain properties. URLs become click
 * handlers through LinkTo, and ShowLinks fills in the two link labels after the page or block has
 * been created. Both builders return null if creation fails.
 */
#include "sdk/uikit/settings/SettingBuilder.h"

#include "engine/host/Device.h"
#include "sdk/uikit/widgets/Contents.h"

namespace sdk
{

static std::function<void()> LinkTo(const std::string& url)
{
    // An empty URL gives an empty function, which can be tested like a handler that was not set.
    return url.empty() ? std::function<void()>() : [url] { engine::ThisDevice().OpenLink(url); };
}

static void ShowLinks(Ref<Node> block, const SettingBuilder::SettingVersionProps& version)
{
    ShowText(block->Child("btn_policy"), version.Policy);
    ShowText(block->Child("btn_terms"), version.TermsOfService);
}

Ref<SettingPage> SettingBuilder::Build(Ref<Node> parent, const SettingProps& props)
{
    // Without a version, empty defaults stand in, and the container is hidden below.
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
    ShowLinks(page->node, version);
    return page;
}

Ref<Node> SettingBuilder::BuildVersion(Ref<Node> parent, const SettingVersionProps& props,
                                       SettingVersionRequest request)
{
    Ref<Node> block = KivoAssetManager::CreateGameObject("setting/setting_version", parent);
    if (!block)
        return block;
    // A handler from the caller takes precedence over the URL. Both must be settled before
    // FillSettingVersion receives the request.
    if (!request.OnClickPolicy)
        request.OnClickPolicy = LinkTo(props.PolicyUrl);
    if (!request.OnClickTerms)
        request.OnClickTerms = LinkTo(props.TermsOfServiceUrl);
    FillSettingVersion(block, props.Version, request);
    ShowLinks(block, props);
    return block;
}

} // namespace sdk
