#pragma once

#include "engine/core/Signal.h"
#include "framework/core/Singleton.h"
#include <map>

namespace game
{

// Fetches single files.
class DownloadFileMgr : public Singleton<DownloadFileMgr>
{
public:
    // Done when the file is there; throws after so many attempts in vain. The timeout is in seconds without
    // an answer, the progress goes from 0 to 1. When that URL is on its way already, the callbacks are called
    // with the earlier ones, and the rest counts for nothing.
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

    std::map<std::string, std::shared_ptr<Operation>> _downloadOperations; // by URL; the last of each
};

} // namespace game
