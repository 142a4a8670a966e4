/*
 * Downloads text through the shared HttpClient and creates temporary folders. DownloadFile builds
 * on DownloadString, so the whole text is in memory before the file is written, and a failed
 * download doesn't touch an existing file.
 */
#include "sdk/core/web/LocalFileUtils.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Finally.h"
#include "engine/tasks/Threads.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/web/HttpClient.h"
#include <filesystem>

namespace sdk
{

using engine::Future;

static constexpr auto Tag = "LocalFileUtils";

std::string LocalFileUtils::GetTemporaryDirectory(const std::string& subDirectories)
{
    const std::string folder = engine::ThisDevice().dataFolder + "/temp/" + subDirectories;
    std::filesystem::create_directories(folder);
    return folder;
}

Future<std::string> LocalFileUtils::DownloadString(std::string url)
{
    if (url.empty())
        throw std::invalid_argument("url cannot be null or empty.");
    Future<HttpResponse> request = engine::The<HttpClient>().SendRequest({.Url = url, .IdleTimeout = 30});
    // The request is a task of its own, so it has to be stopped when this one is left before the
    // response is there.
    engine::Finally stop([request]() mutable { request.Stop(); });
    const HttpResponse response = co_await request;
    co_return response.Body;
}

Future<std::string> LocalFileUtils::DownloadFile(std::string url, std::string file)
{
    const std::string text = co_await DownloadString(url);
    // Writes on a worker, as a slow disk would hold up the caller. The lambda has its own copies
    // of path and text.
    co_await engine::RunOnWorker([=] {
        engine::Files::Write(file, text);
        return true;
    });
    Log::D("Downloaded file success: " + file, Tag);
    co_return text;
}

} // namespace sdk
