/*
 * Builds the desktop's services and passes them to the SDK. Database and ad requests reach the
 * host as named methods, and ad events leave it through Notify. Both handlers are in place before
 * the host is passed on, so no request can come too early.
 */
#include "phone/Connect.h"

#include "phone/Desktop.h"
#include "phone/FileRemoteConfigService.h"
#include "phone/NativeHost.h"
#include "phone/TestAdScreen.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/start/Phone.h"

namespace phone
{

using sdk::KivoValue;
using sdk::Phone::Give;

// The ads hold a reference to the host, which owns them through this handler and so outlives them.
static void AddTestAds(NativeHost& host)
{
    // A shared pointer here would close a cycle from host to handler to ads and back, which would
    // keep the host alive forever.
    auto tell = [&host](KivoValue event) { host.Notify("ads.event.relay", std::move(event)); };
    auto ads = std::make_shared<TestAds>(tell, std::make_shared<TestAdScreen>());
    host.AddMainThreadHandler("ads.invoke", [ads](const KivoValue& payload) { return ads->Answer(payload); });
}

void Connect()
{
    auto host = std::make_shared<NativeHost>();
    host->Answer("sqlite.invoke", MakeSqliteHandler());
    AddTestAds(*host);
    Give<sdk::INativeBridge>(host);
    Give<sdk::INetworkConnectivityMonitor>(
        std::make_shared<DesktopConnectivityMonitor>(sdk::LaunchArgsService::AreMockAdsEnabled()));
    Give<sdk::IDeviceAgent>(std::make_shared<DesktopDeviceAgent>());
    Give<sdk::INotificationAgent>(std::make_shared<Notifications>());
    Give<sdk::IRemoteConfigService>(std::make_shared<FileRemoteConfigService>());
}

} // namespace phone
