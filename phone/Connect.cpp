#include "phone/Connect.h"

#include "phone/ConfigFile.h"
#include "phone/Desktop.h"
#include "phone/NativeHost.h"
#include "sdk/core/start/Phone.h"

namespace phone
{

using sdk::Phone::Give;

void Connect()
{
    auto host = std::make_shared<NativeHost>();
    host->Answer("sqlite.invoke", SqliteAnswers());
    Give<sdk::INativeBridge>(host);
    Give<sdk::INetworkConnectivityMonitor>(std::make_shared<Networks>());
    Give<sdk::IDeviceAgent>(std::make_shared<Facts>());
    Give<sdk::INotificationAgent>(std::make_shared<Notifications>());
    Give<sdk::IRemoteConfigService>(std::make_shared<ConfigFile>());
}

} // namespace phone
