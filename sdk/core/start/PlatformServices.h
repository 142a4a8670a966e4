#pragma once

#include "engine/tree/Service.h"
#include "sdk/core/log/Log.h"
#include <memory>
#include <optional>

// Registry of the platform services that the SDK uses (dependency injection). Each module declares an
// interface for what it needs. The program registers the implementations before the SDK starts, and again
// after Scene::End:
//     PlatformServices::Register<IVibrationLib>(std::make_shared<phone::Vibration>());
// All services are optional.
namespace sdk::PlatformServices
{

template <class Agent> void Register(std::shared_ptr<Agent> agent)
{
    engine::The<std::shared_ptr<Agent>>() = std::move(agent);
}

// Returns nullptr if none is registered.
template <class Agent> std::shared_ptr<Agent> Find()
{
    return engine::The<std::shared_ptr<Agent>>();
}

// Calls `use` with the service, if there is one. Exceptions are only logged: a failure of the platform must
// not stop the SDK.
//     PlatformServices::Use<IPrivacy>([](IPrivacy& privacy) { privacy.SetHasUserConsent(true); });
template <class Agent, class Action> void Use(Action use)
{
    try
    {
        if (auto agent = Find<Agent>())
            use(*agent);
    }
    catch (const std::exception& error)
    {
        Log::E("A service of the platform failed", "PlatformServices", &error);
    }
}

// Returns what a getter of the service returns, or nullopt if there is no service or it throws.
//     const std::string id = PlatformServices::Ask(&IDeviceAgent::GetAndroidId).value_or("");
template <class Agent, class Answer> std::optional<Answer> Query(Answer (Agent::*getter)())
{
    std::optional<Answer> answer;
    Use<Agent>([&](Agent& agent) { answer = (agent.*getter)(); });
    return answer;
}

} // namespace sdk::PlatformServices
