#pragma once

#include "framework/core/Singleton.h"
#include "framework/downloads/PackageDownloadMgr.h"

namespace game
{

enum class EDownloadTaskPriority { VeryLow, Low, Normal, High, VeryHigh };

// Downloads packages in the order of their priorities. Those of equal priority form a group, and are fetched
// at the same time; one group follows the other. What fails at High or VeryHigh gets a second chance at
// Normal, and only then counts as failed.
class DownLoadTaskQueueMgr : public Singleton<DownLoadTaskQueueMgr>
{
public:
    using Callback = std::function<void(const std::string& packageName)>;
    using ProgressCallback = std::function<void(const std::string& packageName, float progress)>;

    // Any callback may be missing. For a package that is complete already, onSuccess is called at once. A
    // package that was asked for before is fetched once, and all callbacks are called; but onProgress only if
    // the first call had one, too. With `immediately`, a group of lower priority is broken off, and goes on
    // after this one.
    void StartDownload(const std::string& packageName, const std::string& generation,
                       const PackageDownloadMgr::Version& version = "",
                       EDownloadTaskPriority priority = EDownloadTaskPriority::Normal,
                       Callback onSuccess = {}, Callback onFail = {}, ProgressCallback onProgress = {},
                       bool immediately = false);

    void PauseDownload(); // what is under way is broken off, and begins again with ResumeDownload
    void ResumeDownload();

private:
    struct DownloadTask;
    struct DownloadTaskGroup;
    using TaskRef = std::shared_ptr<DownloadTask>;
    using GroupRef = std::shared_ptr<DownloadTaskGroup>;

    bool JoinRunning(const TaskRef& task);
    void AddTaskToQueue(const TaskRef& task);
    void AddTask(const GroupRef& group, const TaskRef& task);
    void Enqueue(const GroupRef& group);
    GroupRef GetTaskGroupInternal();
    Task StartDownloadInternal();
    Task Start(TaskRef task);
    void CancelDownload(const GroupRef& group);

    std::vector<GroupRef> _priorityQueue; // the next one first
    GroupRef _downloadingTaskGroup;       // or it waits for the end of a pause
    bool _isRunning = false;
    std::optional<Later<bool>> _resumed; // while there is a pause
};

} // namespace game
