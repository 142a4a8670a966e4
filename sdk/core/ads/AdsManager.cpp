#include "sdk/core/ads/AdsManager.h"

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"

namespace sdk
{

void AdsManager::Prepare()
{
    IAdsSpecDelegate* app = KivoSdk::Protocol().AdsSpecDelegate();
    if (!app || !app->BuildAdsSdk())
        Log::I("There is nothing that could show advertisements", "Ads");
}

} // namespace sdk
