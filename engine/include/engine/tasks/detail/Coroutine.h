#pragma once

// The coroutine machinery of Task: promise type, awaiter, traits. Not needed to use tasks.

#include "engine/tasks/Task.h"
#include <coroutine>
#include <source_location>

namespace engine::detail
{

class Promise
{
public:
    // Called with the coroutine's parameters; for a member function, its object comes first. If the first
    // one is an Object, it becomes the owner of the task.
    template <class First, class... Rest> explicit Promise(First& first, Rest&...) : Promise(AsOwner(&first))
    {
    }
    Promise() : Promise(nullptr) {}

    struct FinalAwaiter
    {
        Promise& promise;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept { promise.Return(); }
        void await_resume() const noexcept {}
    };

    std::suspend_never initial_suspend(std::source_location where = std::source_location::current())
    {
        SetFunctionName(where.function_name());
        return {};
    }
    FinalAwaiter final_suspend() noexcept { return {*this}; }
    void unhandled_exception();

    std::shared_ptr<Job> job;

protected:
    void Begin(std::coroutine_handle<> frame);

private:
    explicit Promise(Object* owner);
    static Object* AsOwner(const Object* first) { return const_cast<Object*>(first); }
    static Object* AsOwner(const volatile void*) { return nullptr; }

    void SetFunctionName(const char* function); // names the task in error logs
    void Return() noexcept;
};

struct Awaiter
{
    Task task;

    bool await_ready() const { return false; } // false, so that Suspend can end a stopped coroutine
    void await_resume() const;                 // rethrows the exception of the task

    template <class AnyPromise> bool await_suspend(std::coroutine_handle<AnyPromise> waiter) const
    {
        return Suspend(waiter.promise().job);
    }

    bool Suspend(std::shared_ptr<Job> waiter) const; // false: continues without suspending
};

// Rejects parameters that could dangle after the first wait. For a member function, First is its object.
template <class First = int, class... Rest> constexpr bool HasSafeParameters()
{
    static_assert((!std::is_reference_v<Rest> && ...), "A task takes its parameters by value.");
    static_assert(!(std::is_same_v<First, std::string_view> || ... || std::is_same_v<Rest, std::string_view>),
                  "A task takes texts as std::string.");
    if constexpr (FullName<First>().find("(lambda") != std::string_view::npos)
        static_assert(!std::is_reference_v<First>, "A lambda can't be a task: make it a function.");
    else if constexpr (std::is_reference_v<First>)
        static_assert(std::is_base_of_v<Object, std::remove_cvref_t<First>>,
                      "A class with tasks is a component or a service; other parameters are taken by value.");
    return true;
}

} // namespace engine::detail

struct engine::Task::promise_type : detail::Promise
{
    using Promise::Promise;

    Task get_return_object()
    {
        Begin(std::coroutine_handle<promise_type>::from_promise(*this));
        return Task(job);
    }

    void return_void() {}
};

template <class... Parameters> struct std::coroutine_traits<engine::Task, Parameters...>
{
    static_assert(engine::detail::HasSafeParameters<Parameters...>());
    using promise_type = engine::Task::promise_type;
};

namespace engine
{
inline detail::Awaiter operator co_await(const Task& task)
{
    return {task};
}
} // namespace engine
