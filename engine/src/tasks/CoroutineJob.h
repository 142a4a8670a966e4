#pragma once

#include "tasks/Job.h"

namespace engine
{

// The job of a coroutine. Owns the coroutine frame until it ends.
struct CoroutineJob : Job
{
    std::coroutine_handle<> frame;
    const char* function = "";

    void Fail();
    void Return();
    bool Await(const JobRef& dependency); // suspends it until that job ends; false: it continues at once

    std::string Name() const;

private:
    void OnDependencyEnded(Job& dependency) override;
    void OnStopped() override;

    bool _isExecuting = true;
};

} // namespace engine
