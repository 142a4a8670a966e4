#include "sdk/core/web/Download.h"

#include "engine/tasks/Threads.h"
#include "sdk/core/web/Transfer.h"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <unistd.h>

namespace sdk
{
namespace
{

// A unique name, since there may be another download of the same file.
std::string TemporaryName(const std::string& file)
{
    static std::atomic<int> count = 0;
    return file + ".part" + std::to_string(++count);
}

// Writes received data to a temporary file instead of keeping it in memory.
class FileTransfer : public Transfer
{
public:
    explicit FileTransfer(std::shared_ptr<Download> download)
        : Transfer(0), _download(std::move(download)), _part(TemporaryName(_download->file))
    {
        std::filesystem::create_directories(std::filesystem::absolute(_part).parent_path());
        _stream.reset(std::fopen(_part.c_str(), "wb"));
        if (!_stream)
            throw std::runtime_error("can't write " + _part);

        const long seconds = std::max(1L, std::lround(std::ceil(_download->timeout)));
        SetWebUrl(_download->url);
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_FAILONERROR, 1L); // don't save the page that comes with an error status
        Set(CURLOPT_CONNECTTIMEOUT, seconds);
        Set(CURLOPT_LOW_SPEED_TIME, seconds);
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_WRITEFUNCTION, OnReceive);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_XFERINFOFUNCTION, OnProgress);
        Set(CURLOPT_XFERINFODATA, _download.get());
        Set(CURLOPT_NOPROGRESS, 0L);
    }
    ~FileTransfer() override { std::remove(_part.c_str()); } // after success it has been renamed

    void Commit()
    {
        const bool isOnDisk = std::fflush(_stream.get()) == 0 && fsync(fileno(_stream.get())) == 0;
        if (!isOnDisk || std::rename(_part.c_str(), _download->file.c_str()) != 0)
            throw std::runtime_error("can't write " + _download->file);
    }

private:
    static size_t OnReceive(char* bytes, size_t size, size_t count, void* userData)
    {
        auto& self = *static_cast<FileTransfer*>(userData);
        self._written += (long long)(size * count);
        const bool isTooLong = self._written > self._download->maxBytes;
        return isTooLong ? 0 : std::fwrite(bytes, size, count, self._stream.get()) * size;
    }

    // Progress callback: called at least once a second, even if no data arrives.
    static int OnProgress(void* userData, curl_off_t all, curl_off_t received, curl_off_t, curl_off_t)
    {
        auto& download = *static_cast<Download*>(userData);
        download.allBytes = all;
        download.receivedBytes = received;
        return download.isCanceled;
    }

    const std::shared_ptr<Download> _download;
    const std::string _part;
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> _stream{nullptr, std::fclose};
    long long _written = 0;
};

} // namespace

engine::Future<std::string> Fetch(std::shared_ptr<Download> download)
{
    try
    {
        auto transfer = std::make_shared<FileTransfer>(download);
        co_await Perform(transfer);
        co_await engine::RunOnWorker([transfer] {
            transfer->Commit();
            return true;
        });
        co_return "";
    }
    catch (const std::exception& error)
    {
        co_return error.what();
    }
}

} // namespace sdk
