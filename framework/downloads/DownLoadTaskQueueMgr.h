#pragma once

#include "framework/core/Singleton.h"
#include "framework/downloads/PackageDownloadMgr.h"

namespace game
{

enum class EDownloadTaskPriority { VeryLow, Low, Normal, High, VeryHigh };

// Priority queue for package downloads. Packages with the same priority form a group and are downloaded in
// parallel; groups are downloaded one after the other, highest priority first. A download that fails at High
// or VeryHigh is retried at Normal before it counts as failed.
class DownLoadTaskQueueMgr : public Singleton<DownLoadTaskQueueMgr>
{
public:
    using Callback = std::function<void(const std::string& packageName)>;
    using ProgressCallback = std::function<void(const std::string& packageName, float progress)>;

    // Callbacks may be empty, and must capture objects as Refs, never `this`. If the package is already
    // complete, onSuccess is called within this call. If it is already queued or downloading, the requests
    // are merged: it is downloaded once and the callbacks of all requests are called, but onProgress only if
    // the request that is carried out has one, too.
    // `immediately` interrupts a running group of lower priority, which resumes after this download.
    void StartDownload(const std::string& packageName, const std::string& generation,
                       const PackageDownloadMgr::Version& version = "",
                       EDownloadTaskPriority priority = EDownloadTaskPriority::Normal,
                       Callback onSuccess = {}, Callback onFail = {}, ProgressCallback onProgress = {},
                       bool immediately = false);

    void PauseDownload(); // aborts running downloads; ResumeDownload restarts them
    void ResumeDownload();

private:
    struct DownloadTask;
    struct DownloadTaskGroup;
    using TaskRef = std::shared_ptr<DownloadTask>;
    using GroupRef = std::shared_ptr<DownloadTaskGroup>;

    bool MergeIntoRunning(const TaskRef& task);
    void AddTaskToQueue(const TaskRef& task);
    void AddTask(const GroupRef& group, const TaskRef& task);
    void Enqueue(const GroupRef& group);
    GroupRef GetTaskGroupInternal();
    Task StartDownloadInternal();
    Task Start(TaskRef task);
    void CancelDownload(const GroupRef& group);

    std::vector<GroupRef> _priorityQueue; // next group first
    GroupRef _downloadingTaskGroup;       // the current group; while paused, the next one
    bool _isRunning = false;
    std::optional<Future<bool>> _resumed; // set while paused
};

} // namespace game
