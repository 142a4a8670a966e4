/*
 * Runs work on a few threads and brings functions back to the main thread. StartOnWorker queues
 * work and returns a Future that the worker completes or fails, while PostToMain fills a list with
 * its own mutex, which RunPosted empties. While _framesWait is set, RunPosted first blocks until
 * no work is queued, running or tracked as external. StopWorkers drops the queued work, joins the
 * threads and then discards what was posted.
 */
#include "tasks/ThreadPool.h"
#include "engine/tasks/Threads.h"
#include "tasks/Failure.h"
#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine
{

static std::thread::id MainThread()
{
    static const std::thread::id id = std::this_thread::get_id();
    return id;
}

// Stores the id during static initialization, when no other threads run yet.
[[maybe_unused]] static const std::thread::id mainThread = MainThread();

bool IsOnMainThread()
{
    return std::this_thread::get_id() == MainThread();
}

// ---------------------------------------------------------------- posting to the main thread

static std::mutex postMutex;
static std::vector<std::function<void()>> posted;
static std::function<void()> postCallback;

void SetPostCallback(std::function<void()> action)
{
    std::lock_guard lock(postMutex);
    postCallback = std::move(action);
}

void PostToMain(std::function<void()> action)
{
    std::lock_guard lock(postMutex);
    posted.push_back(std::move(action));
    // Only the post that fills an empty list calls the callback; one wake-up is enough until
    // TakePosted empties it. The callback runs with postMutex held, so it must not post or replace
    // itself.
    if (posted.size() == 1 && postCallback)
        postCallback();
}

void detail::RunOnMain(std::function<void()> action)
{
    // On the main thread the action runs at once, ahead of those already posted.
    IsOnMainThread() ? action() : PostToMain(std::move(action));
}

static std::vector<std::function<void()>> TakePosted()
{
    std::lock_guard lock(postMutex);
    // Swapped out so that the actions run without the lock and can post more, which then wait for
    // the next RunPosted.
    return std::exchange(posted, {});
}

// ---------------------------------------------------------------- worker threads

// A thread pool with a first-in, first-out queue. While frames wait for background work (see
// SetFramesWaitForWorkers), it runs one job at a time, so that results always arrive in the same order.
class ThreadPool
{
public:
    ~ThreadPool() { Stop(); }

    void Post(std::function<void()> work)
    {
        std::lock_guard lock(_mutex);
        _queue.push_back(std::move(work));
        // Leaves one hardware thread free: 8 gives 7, cut to 4, and 2 gives 1. If the number is
        // unknown, 0 gives -1, raised to 1.
        int maxThreads = std::clamp(int(std::thread::hardware_concurrency()) - 1, 1, 4);
        if (int(_threads.size()) < maxThreads)
            _threads.emplace_back([this] { Run(); });
        // Workers and WaitForAllWork sleep on the same condition variable, so waking just one
        // could wake the wrong one.
        _changed.notify_all();
    }

    // Changes the number of jobs on other threads, for TrackBackgroundWork.
    void AddExternalJobs(int change)
    {
        std::lock_guard lock(_mutex);
        _externalJobs += change;
        _changed.notify_all();
    }

    void SetFramesWait(bool framesWait)
    {
        std::lock_guard lock(_mutex);
        _framesWait = framesWait;
        _changed.notify_all();
    }

    bool FramesWait()
    {
        std::lock_guard lock(_mutex);
        return _framesWait;
    }

    void WaitForAllWork() // returns at once if frames don't wait
    {
        std::unique_lock lock(_mutex);
        _changed.wait(lock, [&] {
            return !_framesWait || (_queue.empty() && _runningJobs == 0 && _externalJobs == 0);
        });
    }

    void Stop()
    {
        {
            // Declared before the lock, so it is destroyed after the lock is released.
            std::deque<std::function<void()>> discarded; // deleted without the lock, as it may post
            std::lock_guard lock(_mutex);
            _queue.swap(discarded);
            _isStopping = true;
            _changed.notify_all();
        }
        // Joined without the lock, since each worker needs it to see _isStopping. A job that is
        // already running is finished first.
        for (std::thread& thread : _threads)
            thread.join();
        _threads.clear();
        // Makes the pool usable again: the next Post starts new threads.
        _isStopping = false;
    }

private:
    void Run()
    {
        std::unique_lock lock(_mutex);
        for (;;)
        {
            _changed.wait(lock, [&] {
                return _isStopping || (!_queue.empty() && (!_framesWait || _runningJobs == 0));
            });
            if (_isStopping)
                return;
            std::function<void()> work = std::move(_queue.front());
            _queue.pop_front();
            ++_runningJobs;
            lock.unlock();
            work();
            // Destroys the function and its captures without the lock, but before _runningJobs
            // drops, so WaitForAllWork also waits for their destructors.
            work = {};
            lock.lock();
            --_runningJobs;
            _changed.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<std::function<void()>> _queue;
    std::vector<std::thread> _threads;
    int _runningJobs = 0;
    int _externalJobs = 0;
    bool _framesWait = true;
    bool _isStopping = false;
};

static ThreadPool& TheThreadPool()
{
    static ThreadPool pool;
    return pool;
}

void SetFramesWaitForWorkers(bool wait)
{
    TheThreadPool().SetFramesWait(wait);
}

std::shared_ptr<void> TrackBackgroundWork()
{
    TheThreadPool().AddExternalJobs(1);
    // The pointer is null, but its deleter still runs when the last copy goes, which takes the job
    // off the count.
    return {nullptr, [](void*) { TheThreadPool().AddExternalJobs(-1); }};
}

bool FramesWait()
{
    return TheThreadPool().FramesWait();
}

void RunPosted()
{
    TheThreadPool().WaitForAllWork();
    for (const auto& action : TakePosted())
        RunGuarded("PostToMain", action);
}

void StopWorkers()
{
    TheThreadPool().Stop();
    TakePosted();
    // Restores the initial setting of the pool.
    SetFramesWaitForWorkers(true);
}

Task detail::StartOnWorker(std::function<void()> work)
{
    Future<bool> done;
    TheThreadPool().Post([work = std::move(work), done] {
        try
        {
            work();
            done(true);
        }
        catch (...)
        {
            // Passes the exception on through the Future; if it left the thread's function, the
            // program would terminate.
            done.Fail(std::current_exception());
        }
    });
    return done;
}

} // namespace engine
