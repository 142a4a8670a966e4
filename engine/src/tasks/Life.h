#pragma once

#include "engine/core/Object.h"
#include <list>

namespace engine
{

struct Job;

// What the engine knows about an object. Who holds a Ref to it holds on to this, too.
struct Life : detail::Life
{
    explicit Life(Object& object) : object(object) {}

    Object& object;
    bool knowsItsEnd = false;             // OnDestroy has been called, or is just being
    std::list<std::shared_ptr<Job>> jobs; // under way, in the order in which they began
};

} // namespace engine
