#pragma once

#include "tasks/Job.h"

namespace engine
{

// A function that uses co_await. It holds its own frame, up to its end.
struct Flow : Job
{
    std::coroutine_handle<> frame;
    const char* function = "";

    void Fail();
    void Return();
    bool Await(const JobRef& part); // false: it goes on at once

    std::string Name() const;

private:
    void PartEnded(Job& part) override;
    void Halt() override;
    void GoOn() override;
    void Continue();

    bool _executing = true;
    bool _woken = false; // while it was paused
};

} // namespace engine
