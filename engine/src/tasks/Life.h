#pragma once

#include "engine/core/Object.h"
#include <list>

namespace engine
{

struct Job;

// What the engine knows about an object. Refs to the object keep this in memory.
struct Life : detail::Life
{
    explicit Life(Object& object) : object(object) {}

    Object& object;
    bool knowsItsEnd = false;             // OnDestroy has been called, or is just being
    std::list<std::shared_ptr<Job>> jobs; // under way, in the order in which they began
};

} // namespace engine
