#pragma once

#include "engine/core/Service.h"
#include <memory>

// What answers the SDK from outside. Each room declares what it asks for as an interface beside its user; the
// program gives one of each before the SDK starts, and again after Scene::End:
//     Phone::Give<IVibrationLib>(std::make_shared<phone::Vibration>());
// Without it the SDK starts all the same.
namespace sdk::Phone
{

template <class Agent> void Give(std::shared_ptr<Agent> agent)
{
    engine::The<std::shared_ptr<Agent>>() = std::move(agent);
}

// Null when the phone has none.
template <class Agent> std::shared_ptr<Agent> Find()
{
    return engine::The<std::shared_ptr<Agent>>();
}

} // namespace sdk::Phone
