#include "sdk/core/consent/PrivacyManager.h"

#include "sdk/core/log/Log.h"
#include "sdk/core/start/PlatformServices.h"

namespace sdk
{

static void Tell(const std::string& answer, bool hasConsent)
{
    Log::I("---" + answer + "--- start");
    PlatformServices::Use<IPrivacy>([&](IPrivacy& privacy) { privacy.SetHasUserConsent(hasConsent); });
    Log::I("---" + answer + "--- end");
}

void PrivacyManager::AfterAcceptPrivacy()
{
    Tell("AfterAcceptPrivacy", true);
}
void PrivacyManager::AfterRefusePrivacy()
{
    Tell("AfterRefusePrivacy", false);
}

} // namespace sdk
