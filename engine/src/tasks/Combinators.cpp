#include "Engine.h"
#include "engine/core/Future.h"
#include <algorithm>

namespace engine
{

static std::shared_ptr<Failure> FailureOf(const Task& task)
{
    const JobRef& job = Engine::JobOf(task);
    return job ? job->failure : nullptr;
}

// ---------------------------------------------------------------- All

struct AllOf : Job
{
    void Begin(const std::vector<Task>& tasks)
    {
        for (const Task& task : tasks)
            if (task.Running())
                WaitFor(Engine::JobOf(task));
        for (const Task& task : tasks)
            if (!task.Running())
                Count(task.Done(), FailureOf(task));
        CloseWhenEmpty();
    }

    void OnDependencyEnded(Job& part) override
    {
        Count(part.state == Done, part.failure);
        CloseWhenEmpty();
    }

    void Count(bool done, const std::shared_ptr<Failure>& failed)
    {
        if (!done)
            return Stop();
        if (!failure)
            failure = failed;
    }

    void CloseWhenEmpty()
    {
        if (Parts().empty())
            Close();
    }
};

Task All(std::vector<Task> tasks)
{
    auto all = std::make_shared<AllOf>();
    all->Begin(tasks);
    return Engine::TaskOf(all);
}

// ---------------------------------------------------------------- Any

// The job of Any, between the tasks and the result: when either side is stopped, so is the other.
struct Race : Job
{
    std::vector<Task> runners;
    Future<int> first;

    void Begin()
    {
        for (const Task& runner : runners)
            if (runner.Running())
                WaitFor(Engine::JobOf(runner));
        auto winner = std::ranges::find_if(runners, &Task::Done);
        if (winner != runners.end())
            Win(*winner);
        else if (Parts().empty())
            Stop();
    }

    void OnDependencyEnded(Job& part) override
    {
        if (part.state == Done)
            Win(*std::ranges::find(runners, &part,
                                   [](const Task& runner) { return Engine::JobOf(runner).get(); }));
        else if (Parts().empty())
            Stop();
    }

    void Win(const Task& winner)
    {
        JobRef self = shared_from_this();
        ReleaseDependencies();
        Close();
        Engine::JobOf(first)->failure = FailureOf(winner);
        first(int(&winner - runners.data()));
    }

    void Halt() override { first.Stop(); }
};

Future<int> Any(std::vector<Task> tasks)
{
    auto race = std::make_shared<Race>();
    race->runners = std::move(tasks);
    Future<int> first = race->first;
    Engine::JobOf(first)->owned = true;
    Engine::JobOf(first)->WaitFor(race);
    race->Begin();
    return first;
}

// ---------------------------------------------------------------- Over

struct EndOf : Job
{
    void OnDependencyEnded(Job& part) override
    {
        failure = part.failure;
        Close();
    }
};

Task Task::Over() const
{
    auto over = std::make_shared<EndOf>();
    if (Running())
        over->WaitFor(_job);
    else
    {
        over->failure = FailureOf(*this);
        over->Close();
    }
    return Task(over);
}

} // namespace engine
