#include "sdk/core/consent/PrivacyManager.h"

#include "sdk/core/log/Log.h"

namespace sdk
{

void PrivacyManager::AfterAcceptPrivacy()
{
    Log::I("---AfterAcceptPrivacy---"); // nobody here wants to know
}

} // namespace sdk
