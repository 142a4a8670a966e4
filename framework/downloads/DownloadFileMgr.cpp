#include "framework/downloads/DownloadFileMgr.h"

#include "engine/values/Format.h"
#include "framework/core/LogKit.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/web/Download.h"

namespace game
{

Task DownloadFileMgr::DownloadFile(const std::string& url, const std::string& savePath,
                                   std::function<void()> onSuccess, std::function<void()> onFail,
                                   std::function<void(float)> onProgress, int retryTimes, float timeout)
{
    std::shared_ptr<Operation> operation = _downloadOperations[url];
    const bool isNew = !operation || !operation->running.Running();
    if (isNew)
        operation = _downloadOperations[url] = std::make_shared<Operation>();
    if (onSuccess)
        operation->succeeded.Connect(this, std::move(onSuccess));
    if (onFail)
        operation->failed.Connect(this, std::move(onFail));
    if (onProgress)
        operation->progressed.Connect(this, std::move(onProgress));
    if (isNew)
        operation->running = Run(operation, url, savePath, retryTimes, timeout);
    return operation->running;
}

Task DownloadFileMgr::Run(std::shared_ptr<Operation> operation, std::string url, std::string savePath,
                          int retryTimes, float timeout)
{
    for (int attempt = 1;; ++attempt)
    {
        auto download = std::make_shared<sdk::Download>(url, savePath, timeout);
        Future<std::string> error = sdk::Fetch(download);
        do // waits even if it fails at once: `failed` may start the download again
        {
            co_await NextFrame();
            if (download->allBytes > 0)
                operation->progressed(float(download->receivedBytes) / float(download->allBytes));
        } while (error.Running());
        if (error.Result()->empty())
            break;
        if (attempt >= retryTimes)
        {
            _downloadOperations.erase(url); // first, as the callbacks may start the download again
            operation->failed();
            throw std::runtime_error(sdk::RedactSecrets(url) + ": " + *error.Result());
        }
        LogKit::E(Format("重试 {0}", attempt + 1));
    }
    _downloadOperations.erase(url);
    operation->succeeded();
}

} // namespace game
