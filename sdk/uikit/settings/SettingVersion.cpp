/*
 * Fills a version block with the version text and connects its taps, where a handler in the
 * request replaces the default of opening a link from the app's details.
 */
#include "sdk/uikit/settings/SettingVersion.h"

#include "engine/host/Device.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppVersion.h"

namespace sdk
{

static void Link(Ref<Node> button, const std::function<void()>& onClick, const std::string& url)
{
    // Captures copies, so the listener doesn't depend on the lifetime of the request. The handler
    // takes precedence over the URL.
    AddButtonListener(button, button, [=] { onClick ? onClick() : engine::ThisDevice().OpenLink(url); });
}

void FillSettingVersion(Ref<Node> block, const std::string& version, const SettingVersionRequest& request)
{
    Ref<Node> label = block->Child("txt_version");
    label->text = version.empty() ? AppVersion::Load().ToText() : version;
    if (request.OnClickCheating)
        label->clicked.Connect(label, request.OnClickCheating);
    Link(block->Child("btn_policy"), request.OnClickPolicy, KivoSdk::Details().PolicyUrl);
    Link(block->Child("btn_terms"), request.OnClickTerms, KivoSdk::Details().TermsUrl);
}

} // namespace sdk
