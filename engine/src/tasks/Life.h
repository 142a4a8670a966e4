#pragma once

#include "engine/tree/Object.h"
#include <list>

namespace engine
{

struct Job;

// The control block of an object: whether it still exists, and its running jobs. Refs keep it in memory.
struct Life : detail::Life
{
    explicit Life(Object& object) : object(object) {}

    Object& object;
    bool onDestroyCalled = false;         // OnDestroy has been called or is running
    std::list<std::shared_ptr<Job>> jobs; // running, the oldest first
};

} // namespace engine
