#pragma once

#include "engine/core/Task.h"
#include <functional>
#include <map>
#include <string>

namespace engine
{

using JobRef = std::shared_ptr<Job>;

// Time, with all that is due in it.
struct Queue
{
    double now = 0;
    std::map<std::pair<double, long>, JobRef> due;
};

// What stands behind a Task.
struct Job : std::enable_shared_from_this<Job>
{
    enum { Running, Done, Stopped } state = Running;
    bool owned = false;   // ends with whoever waits for it
    bool lasting = false; // goes on when what it waits for is stopped
    bool paused = false;
    std::vector<JobRef> parts; // what it waits for
    int waiters = 0;
    std::vector<std::function<void()>> onEnd;

    // A coroutine
    std::coroutine_handle<> frame;
    bool executing = false;
    bool woken = false;   // while it was paused
    std::string function; // "Shop::Buy"
    std::exception_ptr error;
    bool errorSeen = false;

    // Something that time ends
    Queue* queue = nullptr;
    std::pair<double, long> due;
    std::function<void()> atDue;
    double pausedAt = 0;
    bool nextFrame = false;

    // A change
    const void* member = nullptr;
    double start = 0;
    float seconds = 0;
    std::function<void(float)> step;

    ~Job();
};

} // namespace engine
