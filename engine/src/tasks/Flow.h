#pragma once

#include "tasks/Job.h"

namespace engine
{

// The job of a coroutine. Owns the coroutine frame until it ends.
struct Flow : Job
{
    std::coroutine_handle<> frame;
    const char* function = "";

    void Fail();
    void Return();
    bool Await(const JobRef& part); // suspends it until `part` ends; false: it continues at once

    std::string Name() const;

private:
    void OnDependencyEnded(Job& part) override;
    void Halt() override;
    void GoOn() override;
    void Continue();

    bool _executing = true;
    bool _woken = false; // has to resume, but is paused
};

} // namespace engine
