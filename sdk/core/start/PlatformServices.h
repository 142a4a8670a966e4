#pragma once

#include "engine/tree/Service.h"
#include "sdk/core/log/Log.h"
#include <memory>
#include <optional>

// Registry of the platform services that the SDK uses (dependency injection). The program registers them
// before the SDK starts, and again after Scene::End:
//     PlatformServices::Register<IDeviceAgent>(std::make_shared<phone::DesktopDeviceAgent>());
//
// All services are optional, but without an INetworkConnectivityMonitor the device counts as offline and gets
// no ads. Their interfaces are in sdk/core/; phone/ implements those with * for desktops:
//     channel/    INativeBridge*: database and ads, see phone/SqliteHandler.h and phone/TestAds.h
//     device/     IDeviceAgent*, INetworkConnectivityMonitor*, IStoreReview, IVibrationLib
//     config/     IRemoteConfigService*
//     consent/    IAgeSignalsAgent, IConsentAgent, INotificationAgent*, IPrivacy
//     analytics/  IAnalyticsAgent, IAttributionSdk
//     account/    IPushMessaging
namespace sdk::PlatformServices
{

template <class Service> void Register(std::shared_ptr<Service> service)
{
    Log::Create(); // before the service, which may log until it is deleted
    engine::The<std::shared_ptr<Service>>() = std::move(service);
}

// Returns nullptr if none is registered.
template <class Service> std::shared_ptr<Service> Find()
{
    return engine::The<std::shared_ptr<Service>>();
}

// Calls `use` with the service, if there is one. Exceptions are only logged: a failure of the platform must
// not stop the SDK.
//     PlatformServices::Use<IPrivacy>([](IPrivacy& privacy) { privacy.SetHasUserConsent(true); });
template <class Service, class Action> void Use(Action use)
{
    try
    {
        if (auto service = Find<Service>())
            use(*service);
    }
    catch (const std::exception& error)
    {
        Log::E("A platform service failed", "PlatformServices", &error);
    }
}

// Returns what a getter of the service returns, or nullopt if there is no service or it throws.
//     const std::string id = PlatformServices::Query(&IDeviceAgent::GetAndroidId).value_or("");
template <class Service, class Result> std::optional<Result> Query(Result (Service::*getter)())
{
    std::optional<Result> result;
    Use<Service>([&](Service& service) { result = (service.*getter)(); });
    return result;
}

} // namespace sdk::PlatformServices
