#include "sdk/core/consent/PrivacyManager.h"

#include "sdk/core/log/Log.h"
#include "sdk/core/start/PlatformServices.h"

namespace sdk
{

static void SetConsent(const std::string& caller, bool hasConsent)
{
    Log::I("---" + caller + "--- start");
    PlatformServices::Use<IPrivacy>([&](IPrivacy& privacy) { privacy.SetHasUserConsent(hasConsent); });
    Log::I("---" + caller + "--- end");
}

void PrivacyManager::AfterAcceptPrivacy()
{
    SetConsent("AfterAcceptPrivacy", true);
}
void PrivacyManager::AfterRefusePrivacy()
{
    SetConsent("AfterRefusePrivacy", false);
}

} // namespace sdk
