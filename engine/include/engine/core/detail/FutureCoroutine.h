/*
 * Carries a value from a coroutine, or from a callback on any thread, to the tasks that await it.
 * Both ways write to an optional that copies of a Future share, and await_resume reads it once the
 * job has ended.
 */
#pragma once

// The coroutine machinery of Future: promise type, awaiter, traits. Not needed to use Future.

#include "engine/core/Future.h"

namespace engine
{

namespace detail
{
std::shared_ptr<Job> OpenJob();
void CloseJob(const std::shared_ptr<Job>& job);
void FailJob(const std::shared_ptr<Job>& job, std::exception_ptr error);
void ToMain(std::function<void()> action); // runs at once on the main thread, or else in its next frame
[[noreturn]] void ThrowWithoutResult();

template <class T> struct AwaitingResult : Awaiting
{
    Future<T> later;

    T await_resume() const
    {
        // Goes first, so that what it throws takes precedence over the error for a missing result.
        Awaiting::await_resume();
        if (!later.Result())
            ThrowWithoutResult();
        // Returns a copy, since other waiters may still read the same optional.
        return *later.Result();
    }
};
} // namespace detail

template <class T> struct Future<T>::promise_type : detail::Promise
{
    using Promise::Promise;

    Future get_return_object()
    {
        Begin(std::coroutine_handle<promise_type>::from_promise(*this));
        Future later(job);
        // Shares the optional with the caller's Future. This precedes the coroutine body, so
        // return_value never meets a null pointer.
        _result = later._result;
        return later;
    }

    void return_value(T value) { *_result = std::move(value); }

private:
    std::shared_ptr<std::optional<T>> _result;
};

template <class T> Future<T>::Future() : Task(detail::OpenJob()) {}

template <class T> void Future<T>::operator()(T value) const
{
    // The copy keeps job and result alive until the action runs. Checking Running there, on the
    // main thread, makes a second call leave the first value untouched.
    detail::ToMain([answer = *this, value = std::move(value)]() mutable {
        if (!answer.Running())
            return;
        *answer._result = std::move(value);
        // Closed only after the value is stored, so that resumed waiters find it.
        detail::CloseJob(answer._job);
    });
}

template <class T> void Future<T>::Fail(std::exception_ptr error) const
{
    detail::ToMain([job = _job, error] { detail::FailJob(job, error); });
}

template <class T> detail::AwaitingResult<T> operator co_await(const Future<T>& later)
{
    // The inner braces fill the base class, the second item the member.
    return {{later}, later};
}

} // namespace engine

template <class T, class... Parameters> struct std::coroutine_traits<engine::Future<T>, Parameters...>
{
    static_assert(engine::detail::HasSafeParameters<Parameters...>());
    using promise_type = typename engine::Future<T>::promise_type;
};
