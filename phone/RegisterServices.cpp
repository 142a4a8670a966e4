/*
 * Creates the desktop's services and registers each under its SDK interface. The native host
 * carries two of the features as named methods: SQL runs on its worker thread, test ads on the
 * main thread because they show UI. Both are added before the host is registered, as handlers must
 * precede the first request.
 */
#include "phone/RegisterServices.h"

#include "phone/Desktop.h"
#include "phone/FileRemoteConfigService.h"
#include "phone/SqliteHandler.h"
#include "phone/TestAdScreen.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/start/PlatformServices.h"

namespace phone
{

using sdk::KivoValue;
using sdk::PlatformServices::Register;

// The ads hold a reference to the host, which owns them through this handler and so outlives them.
static void AddTestAds(NativeHost& host)
{
    // The host is captured by reference because owning it here would make host, handler and ads
    // keep one another alive.
    auto notify = [&host](KivoValue event) { host.Notify("ads.event.relay", std::move(event)); };
    auto ads = std::make_shared<TestAds>(notify, std::make_shared<TestAdScreen>());
    host.AddMainThreadHandler("ads.invoke",
                              [ads](const KivoValue& payload) { return ads->HandleRequest(payload); });
}

void RegisterServices()
{
    auto host = std::make_shared<NativeHost>();
    host->AddHandler("sqlite.invoke", MakeSqliteHandler());
    AddTestAds(*host);
    Register<sdk::INativeBridge>(host);
    // With mock ads enabled, the monitor reports Wi-Fi without looking at the real interfaces.
    Register<sdk::INetworkConnectivityMonitor>(
        std::make_shared<DesktopConnectivityMonitor>(sdk::LaunchArgsService::AreMockAdsEnabled()));
    Register<sdk::IDeviceAgent>(std::make_shared<DesktopDeviceAgent>());
    Register<sdk::INotificationAgent>(std::make_shared<DesktopNotificationAgent>());
    Register<sdk::IRemoteConfigService>(std::make_shared<FileRemoteConfigService>());
}

} // namespace phone
