/*
 * Runs posted work one after another, in the order of posting, on a thread of its own. Post and
 * the destructor change the shared state under the mutex and then wake Run.
 */
#include "engine/tasks/WorkQueue.h"
#include "engine/tasks/Threads.h"
#include "tasks/Failure.h"
#include <pthread.h>

namespace engine
{

WorkQueue::WorkQueue(const std::string& name) : _thread([this] { Run(); })
{
    // Linux refuses thread names longer than 15 characters.
    pthread_setname_np(_thread.native_handle(), name.substr(0, 15).c_str());
}

WorkQueue::~WorkQueue()
{
    {
        std::lock_guard lock(_mutex);
        _isStopping = true;
        _changed.notify_one();
    }
    _thread.join();
}

void WorkQueue::Post(std::function<void()> work)
{
    std::lock_guard lock(_mutex);
    _queue.push_back({std::move(work), TrackBackgroundWork()});
    _changed.notify_one();
}

void WorkQueue::Run()
{
    std::unique_lock lock(_mutex);
    for (;;)
    {
        _changed.wait(lock, [this] { return _isStopping || !_queue.empty(); });
        // Ends only with an empty queue, so work posted before the destructor still runs.
        if (_queue.empty())
            return;
        Work work = std::move(_queue.front());
        _queue.pop_front();
        lock.unlock();
        RunGuarded("WorkQueue", work.run);
        // Destroys the work while the mutex is unlocked, as a destructor that calls Post would
        // otherwise block forever.
        work = {};
        lock.lock();
    }
}

} // namespace engine
