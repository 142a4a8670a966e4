#include "sdk/core/consent/PrivacyManager.h"

#include "sdk/core/log/Log.h"

namespace sdk
{

void PrivacyManager::AfterAcceptPrivacy()
{
    Log::I("---AfterAcceptPrivacy---"); // nothing here depends on it
}

} // namespace sdk
