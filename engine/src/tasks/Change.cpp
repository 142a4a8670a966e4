#include "Engine.h"

namespace engine
{

using detail::Guarded;

Task Engine::Animate(Object& owner, const void* member, float seconds, std::function<void(float)> step,
                     Ease ease)
{
    auto job = std::make_shared<Job>();
    Own(owner, job);
    job->owned = true;
    job->member = member;
    job->start = game.now;
    job->seconds = seconds;
    job->step = [=](float part) { Guarded([&] { step(ease(part)); }); };
    if (member)
        for (const JobRef& old : std::vector(changes))
            if (old->member == member && old->state == Job::Running)
            {
                if (!old->paused)
                    old->step(std::min(1.f, float(game.now - old->start) / old->seconds));
                Stop(old);
            }
    if (job->state != Job::Running)
        return Task(job);
    if (seconds <= 0)
    {
        job->step(1);
        Close(job);
        return Task(job);
    }
    job->step(0);
    changes.push_back(job);
    At(game, seconds, job, [job = job.get()] {
        job->step(1);
        Close(job->shared_from_this());
    });
    return Task(job);
}

} // namespace engine
