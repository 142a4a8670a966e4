/*
 * Forwards the calls on a task to its job; a task without a job counts as done.
 */
#include "engine/tasks/Task.h"
#include "tasks/Job.h"

namespace engine
{

Task& Task::operator=(Task next)
{
    // The new job is stored before the old one stops, so code run by Stop finds the new one here.
    if (_job != next._job)
        if (JobRef before = std::exchange(_job, next._job))
            before->Stop();
    return *this;
}

void Task::Stop()
{
    if (_job)
        _job->Stop();
}

void Task::Finish()
{
    if (_job)
        _job->Finish();
}

bool Task::Running() const
{
    return _job && _job->state == Job::Running;
}

bool Task::Done() const
{
    return !_job || _job->state == Job::Done;
}

} // namespace engine
