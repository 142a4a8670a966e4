#pragma once

#include "engine/tasks/Signal.h"
#include "framework/core/Singleton.h"
#include <map>

namespace game
{

// Downloads single files. Callbacks also come after their screen has closed: they must capture objects as
// Refs, never `this`.
class DownloadFileMgr : public Singleton<DownloadFileMgr>
{
public:
    // Completes when the file is saved; throws after `retryTimes` failed attempts. `timeout` is in seconds
    // without any data received, the progress goes from 0 to 1. If the URL is already being downloaded, the
    // callbacks are added to that download and the other arguments are ignored.
    Task DownloadFile(const std::string& url, const std::string& savePath,
                      std::function<void()> onSuccess = {}, std::function<void()> onFail = {},
                      std::function<void(float)> onProgress = {}, int retryTimes = 3, float timeout = 60);

private:
    struct Operation
    {
        Task running;
        Signal<> succeeded, failed;
        Signal<float> progressed;
    };

    Task Run(std::shared_ptr<Operation> operation, std::string url, std::string savePath, int retryTimes,
             float timeout);

    std::map<std::string, std::shared_ptr<Operation>> _downloadOperations; // by URL
};

} // namespace game
