#include "sdk/core/PrivacyManager.h"

#include "sdk/core/Log.h"

namespace sdk
{

void PrivacyManager::AfterAcceptPrivacy()
{
    Log::I("---AfterAcceptPrivacy---"); // nobody here wants to know
}

} // namespace sdk
