/*
 * Lets a coroutine return a Future and other coroutines await it. The value lives in an optional
 * shared by the promise and its futures, while the job tracks completion. Producers therefore
 * store the value first and complete the job afterwards.
 */
#pragma once

// The coroutine machinery of Future: promise type, awaiter, traits. Not needed to use Future.

#include "engine/tasks/Future.h"

namespace engine
{

namespace detail
{
std::shared_ptr<Job> MakeResultJob();
void CompleteJob(const std::shared_ptr<Job>& job);
void FailJob(const std::shared_ptr<Job>& job, std::exception_ptr error);
void RunOnMain(std::function<void()> action); // at once on the main thread; from other threads as PostToMain
[[noreturn]] void ThrowWithoutResult();

template <class T> struct ResultAwaiter : Awaiter
{
    Future<T> future;

    T await_resume() const
    {
        Awaiter::await_resume();
        // The optional stays empty if no value was stored; dereferencing it would be undefined.
        if (!future.Result())
            ThrowWithoutResult();
        return *future.Result();
    }
};
} // namespace detail

template <class T> struct Future<T>::promise_type : detail::Promise
{
    using Promise::Promise;

    Future get_return_object()
    {
        Begin(std::coroutine_handle<promise_type>::from_promise(*this));
        Future future(job);
        // Shares the optional, so that return_value writes where the caller's future reads.
        _result = future._result;
        return future;
    }

    void return_value(T value) { *_result = std::move(value); }

private:
    std::shared_ptr<std::optional<T>> _result;
};

template <class T> Future<T>::Future() : Task(detail::MakeResultJob()) {}

template <class T> void Future<T>::operator()(T value) const
{
    // std::function requires a copyable closure, so T must be copyable.
    detail::RunOnMain([future = *this, value = std::move(value)]() mutable {
        if (!future.Running())
            return;
        *future._result = std::move(value);
        // Comes after the store, because waiters read the value once they resume.
        detail::CompleteJob(future._job);
    });
}

template <class T> void Future<T>::Fail(std::exception_ptr error) const
{
    detail::RunOnMain([job = _job, error] { detail::FailJob(job, error); });
}

template <class T> detail::ResultAwaiter<T> operator co_await(const Future<T>& future)
{
    // The inner braces initialize the Awaiter base, the second value the member.
    return {{future}, future};
}

} // namespace engine

template <class T, class... Parameters> struct std::coroutine_traits<engine::Future<T>, Parameters...>
{
    // For member functions, the parameters include the object's type.
    static_assert(engine::detail::HasSafeParameters<Parameters...>());
    using promise_type = typename engine::Future<T>::promise_type;
};
