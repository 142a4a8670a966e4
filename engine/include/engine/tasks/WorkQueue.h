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

// A FIFO queue with its own worker thread, so that its work is never delayed by asset loading, which shares
// the threads of RunOnWorker. Frames wait for its work, too, see SetFramesWaitForWorkers.
class WorkQueue
{
public:
    explicit WorkQueue(const std::string& name); // name of the thread, cut to 15 characters
    ~WorkQueue();                                // blocks until all work is done

    void Post(std::function<void()> work); // from any thread; exceptions are logged

private:
    struct Work
    {
        std::function<void()> run;
        std::shared_ptr<void> tracking;
    };

    void Run();

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Work> _queue;
    bool _isStopping = false;
    std::thread _thread; // last member: the thread uses the others
};

} // namespace engine
