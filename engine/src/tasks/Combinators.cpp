/*
 * Builds All, Any and Task::Over as jobs that wait for the jobs of the given tasks. Tasks that
 * have already ended are handled at once, the others in OnDependencyEnded. A failure is copied to
 * the combined job or result, where those who wait for it find it.
 */
#include "Engine.h"
#include "engine/tasks/Future.h"
#include <algorithm>

namespace engine
{

static std::shared_ptr<Failure> FailureOf(const Task& task)
{
    const JobRef& job = Engine::JobOf(task);
    return job ? job->failure : nullptr;
}

// ---------------------------------------------------------------- All

struct AllJob : Job
{
    void Begin(const std::vector<Task>& tasks)
    {
        // Registers the running tasks before it looks at the ended ones: if one of those was
        // stopped, Stop can then release the others as well.
        for (const Task& task : tasks)
            if (task.Running())
                WaitFor(Engine::JobOf(task));
        for (const Task& task : tasks)
            if (!task.Running())
                OnTaskEnded(task.Done(), FailureOf(task));
        CompleteWhenAllEnded();
    }

    void OnDependencyEnded(Job& dependency) override
    {
        OnTaskEnded(dependency.state == Done, dependency.failure);
        CompleteWhenAllEnded();
    }

    void OnTaskEnded(bool done, const std::shared_ptr<Failure>& failed)
    {
        if (!done)
            return Stop();
        // The first failure is kept; later ones don't replace it.
        if (!failure)
            failure = failed;
    }

    void CompleteWhenAllEnded()
    {
        // Also completes at once for an empty list. After a Stop, Complete does nothing.
        if (Dependencies().empty())
            Complete();
    }
};

Task All(std::vector<Task> tasks)
{
    auto all = std::make_shared<AllJob>();
    all->Begin(tasks);
    return Engine::TaskOf(all);
}

// ---------------------------------------------------------------- Any

// The job of Any, between the tasks and the result: when either side is stopped, so is the other.
struct AnyJob : Job
{
    std::vector<Task> tasks;
    Future<int> result;

    void Begin()
    {
        for (const Task& task : tasks)
            if (task.Running())
                WaitFor(Engine::JobOf(task));
        auto winner = std::ranges::find_if(tasks, &Task::Done);
        if (winner != tasks.end())
            CompleteWith(*winner);
        else if (Dependencies().empty())
            Stop();
    }

    void OnDependencyEnded(Job& dependency) override
    {
        // The ended job has already left Dependencies(), so an empty list means that the last
        // candidate was stopped and nobody can win.
        if (dependency.state == Done)
            CompleteWith(*std::ranges::find(tasks, &dependency,
                                            [](const Task& task) { return Engine::JobOf(task).get(); }));
        else if (Dependencies().empty())
            Stop();
    }

    void CompleteWith(const Task& winner)
    {
        JobRef self = shared_from_this();
        // Must come before Complete, which drops the dependencies without stopping the losers.
        ReleaseDependencies();
        Complete();
        // Set before the result is raised, as that wakes those who look for the failure.
        Engine::JobOf(result)->failure = FailureOf(winner);
        result(int(&winner - tasks.data()));
    }

    void OnStopped() override { result.Stop(); }
};

Future<int> Any(std::vector<Task> tasks)
{
    auto job = std::make_shared<AnyJob>();
    job->tasks = std::move(tasks);
    Future<int> result = job->result;
    // A dependent result is stopped with its waiter. Through WaitFor that stop reaches the AnyJob,
    // and from there the tasks.
    Engine::JobOf(result)->isDependent = true;
    Engine::JobOf(result)->WaitFor(job);
    job->Begin();
    return result;
}

// ---------------------------------------------------------------- Over

struct OverJob : Job
{
    void OnDependencyEnded(Job& dependency) override
    {
        // Completes even if the task was stopped, so the waiter goes on in either case.
        failure = dependency.failure;
        Complete();
    }
};

Task Task::Over() const
{
    auto over = std::make_shared<OverJob>();
    if (Running())
        over->WaitFor(_job);
    else
    {
        over->failure = FailureOf(*this);
        over->Complete();
    }
    return Task(over);
}

} // namespace engine
