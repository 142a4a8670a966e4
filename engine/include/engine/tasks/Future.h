#pragma once

#include "engine/tasks/Task.h"
#include <exception>
#include <optional>

namespace engine
{

// A task with a result, like a future: `if (co_await watched)`.
//
// A default-constructed Future is its own promise, and can be passed as a callback: calling it with the
// result completes it. Only the first call counts. It may come from any thread; waiting tasks resume on the
// main thread.
//     Future<bool> watched;
//     PhoneAds::ShowRewardedAd("level_double", watched);
template <class T> class Future : public Task
{
public:
    struct promise_type;

    Future();
    void operator()(T value) const;
    void Fail(std::exception_ptr error) const; // completes it with an exception, which co_await throws
    const std::optional<T>& Result() const { return *_result; } // nullopt until it has completed

private:
    explicit Future(std::shared_ptr<Job> job) : Task(std::move(job)) {}

    std::shared_ptr<std::optional<T>> _result = std::make_shared<std::optional<T>>();
};

// Completes with the index of the first task or signal to complete, and stops the others, except independent
// ones.
Future<int> Any(std::vector<Task> tasks);
template <class... Tasks> Future<int> Any(Tasks&&... tasks)
{
    return Any(std::vector{Task(tasks)...});
}

} // namespace engine

#include "engine/tasks/detail/FutureCoroutine.h"
