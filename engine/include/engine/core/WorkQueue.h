#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

namespace engine
{

// Does work on a thread of its own, in the order in which it was posted. Frames wait for it as for
// InBackground, but it never waits behind the loading of a picture.
class WorkQueue
{
public:
    explicit WorkQueue(const std::string& name); // of the thread: the first 15 letters count
    ~WorkQueue();                                // waits for the present work and drops the rest

    void Post(std::function<void()> work); // from any thread; an exception is logged
    void Clear();

private:
    struct Work
    {
        std::function<void()> run;
        std::shared_ptr<void> underWay;
    };

    void Run();

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Work> _waiting;
    bool _ends = false;
    std::thread _thread; // the last member: it uses the others
};

} // namespace engine
