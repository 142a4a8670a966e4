#include "framework/downloads/DownLoadTaskQueueMgr.h"

#include "engine/tasks/Finally.h"
#include "engine/values/Format.h"
#include "framework/core/LogKit.h"
#include <algorithm>

namespace game
{

enum class EDownloadTaskStatus {
    DownloadWaitting,
    Downloading,
    DownloadCancel,
    DownloadSuccess,
    DownloadFailed
};
using enum EDownloadTaskStatus;

static bool CheckCanReDowndload(EDownloadTaskPriority priority)
{
    return priority >= EDownloadTaskPriority::High;
}

struct DownLoadTaskQueueMgr::DownloadTask : Service
{
    std::string packageName, generation;
    PackageDownloadMgr::Version version;
    EDownloadTaskPriority priority;
    EDownloadTaskStatus status = DownloadWaitting;
    int starts = 0; // number of attempts, to ignore the result of a canceled one
    Signal<std::string> succeeded, failed;
    Signal<std::string, float> progressed;

    bool IsCached() const
    {
        return PackageDownloadMgr::Instance().IsCachedPackage(packageName, generation, version);
    }
    bool IsOver() const { return status == DownloadSuccess || status == DownloadFailed; }
    bool IsFinal() const { return IsOver() && !(status == DownloadFailed && CheckCanReDowndload(priority)); }

    // Also calls the callbacks of `other`, a request for the same package.
    void AttachCallback(const TaskRef& other)
    {
        succeeded.Connect(this, [other](const std::string& name) { other->succeeded(name); });
        failed.Connect(this, [other](const std::string& name) { other->failed(name); });
        if (progressed.WasEverUsed())
            progressed.Connect(
                this, [other](const std::string& name, float part) { other->progressed(name, part); });
    }
};

struct DownLoadTaskQueueMgr::DownloadTaskGroup
{
    EDownloadTaskPriority priority;
    bool isReActive = false;                   // retries failed downloads
    bool isStarted = false;                    // started and not canceled
    std::map<std::string, TaskRef> tasks = {}; // by package name

    std::vector<TaskRef> Tasks() const // a copy: callbacks may add tasks during iteration
    {
        std::vector<TaskRef> all;
        for (const auto& [packageName, task] : tasks)
            all.push_back(task);
        return all;
    }

    bool NeedToDownload() const { return !std::ranges::all_of(Tasks(), &DownloadTask::IsCached); }
    bool IsOver() const { return std::ranges::all_of(Tasks(), &DownloadTask::IsOver); }

    // Prepares a retry of the failed tasks at Normal priority. Returns false if there is nothing to retry.
    bool ReActiveTaskGroup()
    {
        if (!CheckCanReDowndload(priority))
            return false;
        std::erase_if(tasks, [](const auto& entry) { return entry.second->status != DownloadFailed; });
        priority = EDownloadTaskPriority::Normal;
        isReActive = true;
        for (const TaskRef& task : Tasks())
        {
            task->priority = priority;
            task->status = DownloadWaitting;
        }
        return !tasks.empty();
    }
};

// ---------------------------------------------------------------- requests

static constexpr auto Tag = "[DownLoadTaskQueueMgr]";

template <class... Values> static void LogStartDownload(const std::string& what, const Values&... values)
{
    std::string text = std::string(Tag) + " DownLoadTaskMgr StartDownload" + what;
    const char* separator = "";
    for (const std::string& value : std::vector<std::string>{ToText(values)...})
        text += std::exchange(separator, ", ") + value;
    LogKit::I(text);
}

void DownLoadTaskQueueMgr::StartDownload(const std::string& packageName, const std::string& generation,
                                         const PackageDownloadMgr::Version& version,
                                         EDownloadTaskPriority priority, Callback onSuccess, Callback onFail,
                                         ProgressCallback onProgress, bool immediately)
{
    auto task = std::make_shared<DownloadTask>();
    task->packageName = packageName;
    task->generation = generation;
    task->version = version;
    task->priority = priority;
    if (onSuccess)
        task->succeeded.Connect(this, std::move(onSuccess));
    if (onFail)
        task->failed.Connect(this, std::move(onFail));
    if (onProgress)
        task->progressed.Connect(this, std::move(onProgress));

    if (packageName.empty() || generation.empty())
    {
        LogKit::E(std::string(Tag) +
                  " DownLoadTaskMgr StartDownload: Invalid Task packageName or generation!!");
        return task->failed(packageName);
    }
    if (task->IsCached())
    {
        LogStartDownload(": package(" + packageName + ", " + generation + ") is allready cached!!!");
        return task->succeeded(packageName);
    }
    const GroupRef running = _downloadingTaskGroup;
    const std::string runningPriority = running ? ToText(running->priority) : "";
    LogStartDownload(": ", packageName, generation, priority, runningPriority + " ");
    if (!running)
    {
        AddTaskToQueue(task);
        StartDownloadInternal();
        return LogStartDownload(": 没有正在下载的任务组，直接加入队列并开始下载: ", packageName, priority);
    }
    if (MergeIntoRunning(task))
        return;
    const bool isMoreUrgent = priority > running->priority;
    const bool interrupts = isMoreUrgent && immediately;
    LogStartDownload(interrupts     ? " 终止当前任务 开始新的高优先级任务: "
                     : isMoreUrgent ? ": 新任务优先级高于正在下载的任务组，加入等待队列: "
                                    : ": 新任务优先级低于正在下载的任务组，加入等待队列: ",
                     packageName, priority, runningPriority);
    AddTaskToQueue(task);
    if (interrupts)
        CancelDownload(running);
}

bool DownLoadTaskQueueMgr::MergeIntoRunning(const TaskRef& task)
{
    const GroupRef running = _downloadingTaskGroup;
    auto found = running->tasks.find(task->packageName);
    if (found != running->tasks.end() && found->second->IsFinal()) // finished: calls no more callbacks
    {
        running->tasks.erase(found);
        found = running->tasks.end();
    }
    if (task->priority == running->priority)
    {
        LogStartDownload(": 同一优先级任务加入下载队列: ", task->packageName, task->priority);
        AddTask(running, task);
        return true;
    }
    if (found == running->tasks.end())
        return false;
    LogStartDownload(": 相同packageName任务加入下载队列: ", task->packageName, task->priority,
                     found->second->status);
    found->second->AttachCallback(task);
    return true;
}

// Each package is queued only once, at the highest priority requested.
void DownLoadTaskQueueMgr::AddTaskToQueue(const TaskRef& task)
{
    for (const GroupRef& group : _priorityQueue)
    {
        auto found = group->tasks.find(task->packageName);
        if (found == group->tasks.end())
            continue;
        if (found->second->priority >= task->priority)
            return found->second->AttachCallback(task);
        task->AttachCallback(found->second);
        group->tasks.erase(found);
        break;
    }
    auto group = std::ranges::find(_priorityQueue, task->priority, &DownloadTaskGroup::priority);
    if (group != _priorityQueue.end())
        return AddTask(*group, task);
    auto next = std::make_shared<DownloadTaskGroup>(task->priority);
    AddTask(next, task);
    Enqueue(next);
}

void DownLoadTaskQueueMgr::AddTask(const GroupRef& group, const TaskRef& task)
{
    if (auto [known, isNew] = group->tasks.try_emplace(task->packageName, task); !isNew)
        known->second->AttachCallback(task);
    else if (group->isStarted)
        Start(task);
}

// Sorted by priority. A retry group comes after the other group of its priority.
void DownLoadTaskQueueMgr::Enqueue(const GroupRef& group)
{
    auto rank = [](const GroupRef& one) { return std::pair(-int(one->priority), one->isReActive); };
    _priorityQueue.insert(std::ranges::upper_bound(_priorityQueue, rank(group), {}, rank), group);
}

// ---------------------------------------------------------------- processing the queue

// Returns the next group that needs a download, or nullptr. If all packages of a group are complete by now,
// its tasks succeed at once.
DownLoadTaskQueueMgr::GroupRef DownLoadTaskQueueMgr::GetTaskGroupInternal()
{
    while (!_priorityQueue.empty())
    {
        const GroupRef group = _priorityQueue.front();
        _priorityQueue.erase(_priorityQueue.begin());
        if (group->NeedToDownload())
            return group;
        for (const TaskRef& task : group->Tasks())
            task->succeeded(task->packageName);
    }
    return nullptr;
}

Task DownLoadTaskQueueMgr::StartDownloadInternal()
{
    if (_isRunning) // called by a callback: the running loop handles the queue
        co_return;
    _isRunning = true;
    Finally end([this] { _isRunning = false; });
    while ((_downloadingTaskGroup = GetTaskGroupInternal()))
    {
        if (_resumed)
        {
            LogKit::I(std::string(Tag) + " 暂停下载");
            co_await *_resumed;
            LogKit::I(std::string(Tag) + " 恢复下载");
        }
        const GroupRef group = _downloadingTaskGroup;
        group->isStarted = true;
        for (const TaskRef& task : group->Tasks())
            Start(task);
        while (group->isStarted && !group->IsOver())
            co_await NextFrame();
        _downloadingTaskGroup = nullptr;
        const bool isFinished = std::exchange(group->isStarted, false);
        if (!isFinished || group->ReActiveTaskGroup())
            Enqueue(group);
    }
}

Task DownLoadTaskQueueMgr::Start(TaskRef task)
{
    if (task->status != DownloadWaitting && task->status != DownloadCancel)
    {
        LogKit::E("DownloadTask can not start, it in not correct status: " + ToText(task->status));
        co_return;
    }
    task->status = Downloading;
    const int start = ++task->starts;
    const std::string name = task->packageName;
    std::optional<std::string> error;
    try
    {
        co_await PackageDownloadMgr::Instance().DownLoadPackage(
            name, task->generation, task->version, {}, {},
            [task, name](float progress) { task->progressed(name, progress); });
    }
    catch (const std::exception& failure)
    {
        error = failure.what();
    }
    if (task->status != Downloading || task->starts != start)
        co_return;
    task->status = error ? DownloadFailed : DownloadSuccess;
    if (!error)
    {
        task->succeeded(name);
        LogKit::I(Format("下载完成 {0}  {1}", name, task->priority));
        co_return;
    }
    LogKit::E(*error);
    if (!CheckCanReDowndload(task->priority))
        task->failed(name);
}

// Aborts the group's downloads and removes its finished tasks. The group is queued again afterwards.
void DownLoadTaskQueueMgr::CancelDownload(const GroupRef& group)
{
    if (!std::exchange(group->isStarted, false))
        return;
    std::erase_if(group->tasks, [](const auto& entry) { return entry.second->IsFinal(); });
    for (const TaskRef& task : group->Tasks())
        if (task->status == Downloading)
        {
            task->status = DownloadCancel;
            PackageDownloadMgr::Instance().AbortDownload(task->packageName);
        }
}

// ---------------------------------------------------------------- pause and resume

void DownLoadTaskQueueMgr::PauseDownload()
{
    if (_resumed)
        return;
    _resumed.emplace();
    if (_downloadingTaskGroup)
        CancelDownload(_downloadingTaskGroup);
}

void DownLoadTaskQueueMgr::ResumeDownload()
{
    if (std::optional<Future<bool>> resumed = std::exchange(_resumed, {}))
        (*resumed)(true);
}

} // namespace game
