// Compiler check, run by CMake: exits with 1 or crashes if the compiler generates wrong code for coroutines.
#include <coroutine>

struct Task : std::suspend_never
{
    struct promise_type
    {
        Task get_return_object() { return {}; }
        std::suspend_never initial_suspend() { return {}; }
        std::suspend_never final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() {}
    };
};

// ---- `if (co_await Function())` may resume at a wrong point, and crash.

std::coroutine_handle<> waiting;
bool hasArrived = false;

struct Awaiter
{
    bool await_ready() { return false; }
    void await_suspend(std::coroutine_handle<> handle) { waiting = handle; }
    int await_resume() { return 3; }
};

Awaiter Give()
{
    return {};
}

Task AwaitCondition()
{
    if (co_await Give())
        hasArrived = true;
}

// ---- Captures of a lambda inside a co_await may be destroyed twice.

int alive = 0;

struct Probe
{
    Probe() { ++alive; }
    Probe(const Probe&) { ++alive; }
    ~Probe() { --alive; }
};

template <class Action> Task Do(Action action)
{
    action();
    return {};
}

Task AwaitLambda(Probe probe)
{
    co_await Do([=] { (void)probe; });
}

int main()
{
    AwaitLambda(Probe());
    if (alive != 0)
        return 1;
    AwaitCondition();
    waiting.resume();
    return hasArrived ? 0 : 1;
}
