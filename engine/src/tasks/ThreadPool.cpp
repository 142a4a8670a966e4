#include "tasks/ThreadPool.h"
#include "engine/core/Threads.h"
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

bool OnMainThread()
{
    return std::this_thread::get_id() == MainThread();
}

// ---------------------------------------------------------------- posting to the main thread

static std::mutex postMutex;
static std::vector<std::function<void()>> posted;
static std::function<void()> whenPosted;

void SetPostCallback(std::function<void()> action)
{
    std::lock_guard lock(postMutex);
    whenPosted = std::move(action);
}

void PostToMain(std::function<void()> action)
{
    std::lock_guard lock(postMutex);
    posted.push_back(std::move(action));
    if (posted.size() == 1 && whenPosted)
        whenPosted();
}

void detail::ToMain(std::function<void()> action)
{
    OnMainThread() ? action() : PostToMain(std::move(action));
}

static std::vector<std::function<void()>> TakePosted()
{
    std::lock_guard lock(postMutex);
    return std::exchange(posted, {});
}

// ---------------------------------------------------------------- worker threads

// A thread pool with a first-in, first-out queue. While frames wait for background work (see
// SetFramesWaitForWorkers), it runs one job at a time, so that results always arrive in the same order.
class ThreadPool
{
public:
    ~ThreadPool() { End(); }

    void Do(std::function<void()> work)
    {
        std::lock_guard lock(_mutex);
        _work.push_back(std::move(work));
        int most = std::clamp(int(std::thread::hardware_concurrency()) - 1, 1, 4);
        if (int(_threads.size()) < most)
            _threads.emplace_back([this] { Run(); });
        _changed.notify_all();
    }

    // Adds to the number of jobs on other threads, for TrackBackgroundWork.
    void Count(int more)
    {
        std::lock_guard lock(_mutex);
        _others += more;
        _changed.notify_all();
    }

    void SetTurns(bool turns)
    {
        std::lock_guard lock(_mutex);
        _turns = turns;
        _changed.notify_all();
    }

    bool TakesTurns()
    {
        std::lock_guard lock(_mutex);
        return _turns;
    }

    void WaitForTurns()
    {
        std::unique_lock lock(_mutex);
        _changed.wait(lock, [&] { return !_turns || (_work.empty() && _busy == 0 && _others == 0); });
    }

    void End()
    {
        {
            std::lock_guard lock(_mutex);
            _work.clear();
            _ends = true;
            _changed.notify_all();
        }
        for (std::thread& thread : _threads)
            thread.join();
        _threads.clear();
        _ends = false;
    }

private:
    void Run()
    {
        std::unique_lock lock(_mutex);
        for (;;)
        {
            _changed.wait(lock, [&] { return _ends || (!_work.empty() && (!_turns || _busy == 0)); });
            if (_ends)
                return;
            std::function<void()> work = std::move(_work.front());
            _work.pop_front();
            ++_busy;
            lock.unlock();
            work();
            work = {};
            lock.lock();
            --_busy;
            _changed.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<std::function<void()>> _work;
    std::vector<std::thread> _threads;
    int _busy = 0;
    int _others = 0;
    bool _turns = true;
    bool _ends = false;
};

static ThreadPool& TheWorkers()
{
    static ThreadPool workers;
    return workers;
}

void SetFramesWaitForWorkers(bool wait)
{
    TheWorkers().SetTurns(wait);
}

std::shared_ptr<void> TrackBackgroundWork()
{
    TheWorkers().Count(1);
    return {nullptr, [](void*) { TheWorkers().Count(-1); }};
}

bool FramesWait()
{
    return TheWorkers().TakesTurns();
}

void RunPosted()
{
    TheWorkers().WaitForTurns();
    for (const auto& action : TakePosted())
        Guarded("PostToMain", action);
}

void StopWorkers()
{
    TheWorkers().End();
    TakePosted();
    SetFramesWaitForWorkers(true);
}

Task detail::OnWorker(std::function<void()> work)
{
    Future<bool> done;
    TheWorkers().Do([work = std::move(work), done] {
        try
        {
            work();
            done(true);
        }
        catch (...)
        {
            done.Fail(std::current_exception());
        }
    });
    return done;
}

} // namespace engine
