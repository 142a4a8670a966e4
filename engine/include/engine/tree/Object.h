#pragma once

#include "engine/tree/Ref.h"
#include "engine/values/Ease.h"

namespace engine
{

class Task;

// Base class of nodes, components and services. An object owns the tasks, timers, animations and listeners
// that it starts: they stop when it is destroyed, so all of them can safely capture `this`.
class Object
{
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    void StopTasks();   // stops all tasks that the object owns
    void FinishTasks(); // fast-forwards them to their end, see Task::Finish

protected:
    virtual ~Object();

    // Timers in game time: run `action` once after `seconds`, or every `seconds`.
    Task After(float seconds, std::function<void()> action);
    Task Every(float seconds, std::function<void()> action);

    // Custom animation: calls `step` with the eased progress in every frame, from 0 at once to 1 at the end.
    Task Animate(float seconds, std::function<void(float)> step, Ease ease = OutQuad);

private:
    friend struct Engine;
    friend class Node;
    friend class Component;
    friend class Service;
    friend const std::shared_ptr<detail::Life>& detail::LifeOf(const Object& object);

    Object();

    std::shared_ptr<detail::Life> _life;
};

inline const std::shared_ptr<detail::Life>& detail::LifeOf(const Object& object)
{
    return object._life;
}

} // namespace engine
