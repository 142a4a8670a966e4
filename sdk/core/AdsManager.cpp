/*
 * Asks the app's delegate to build the ads SDK, and logs when either is missing.
 */
#include "sdk/core/AdsManager.h"

#include "sdk/core/KivoSdk.h"
#include "sdk/core/Log.h"

namespace sdk
{

void AdsManager::Prepare()
{
    IAdsSpecDelegate* app = KivoSdk::Protocol().AdsSpecDelegate();
    if (!app || !app->BuildAdsSdk())
        Log::I("There is nothing that could show advertisements", "Ads");
}

} // namespace sdk
