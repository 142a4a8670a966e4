#pragma once

#include "engine/core/Service.h"
#include <memory>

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

} // namespace sdk::PlatformServices
