#pragma once

#include "assets/Json.h"
#include "engine/tree/Node.h"

namespace engine
{

// A step of an animation: changes members of one node, starting at one time.
struct Step
{
    float at = 0, seconds = 0; // start and duration in seconds
    std::string node;          // path below the animated node; empty: that node
    Ease ease = OutQuad;
    std::vector<std::function<Task(Node&, float seconds, const Ease&)>> tweens;
    std::string effect;
};

struct Animations
{
    std::map<std::string, std::vector<Step>> steps;
};

// Throws std::runtime_error if the animations of the template have a mistake.
std::shared_ptr<const Animations> ReadAnimations(const Node& node, const Json& json);

void PlayIdle(Node& branch); // starts Node::idleAnimation where no other animation plays

} // namespace engine
