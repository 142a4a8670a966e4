#pragma once

#include "assets/Json.h"
#include "engine/core/Node.h"

namespace engine
{

// What happens to one node at one moment of an animation.
struct Step
{
    float at = 0, seconds = 0;
    std::string node; // below the animation's own; empty: that itself
    Ease ease = OutQuad;
    std::vector<std::function<Task(Node&, float seconds, const Ease&)>> changes;
    std::string effect;
};

struct Animations
{
    std::map<std::string, std::vector<Step>> steps;
};

// Throws when the template has a mistake in them.
std::shared_ptr<const Animations> ReadAnimations(const Node& node, const Json& json);

void PlayIdle(Node& branch); // where nothing else is played

} // namespace engine
