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

// A unique name, since there may be another download of the same file. One that can be resumed needs a fixed
// name. If a canceled download still writes to it, that does no harm: both write the same data.
std::string TemporaryName(const Download& download)
{
    static std::atomic<int> count = 0;
    return download.file + ".part" + (download.canResume ? "" : std::to_string(++count));
}

// Returns how many bytes of an interrupted download are there. Leaves at least one to ask the server for.
long long ResumableBytes(const Download& download, const std::string& part)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(part, error);
    return download.canResume && !error ? std::min((long long)size, download.maxBytes - 1) : 0;
}

// Writes received data to a temporary file instead of keeping it in memory.
class FileTransfer : public Transfer
{
public:
    explicit FileTransfer(std::shared_ptr<Download> download)
        : Transfer(0), _download(std::move(download)), _part(TemporaryName(*_download))
    {
        std::filesystem::create_directories(std::filesystem::absolute(_part).parent_path());
        _resumedFrom = _written = ResumableBytes(*_download, _part);
        _stream.reset(std::fopen(_part.c_str(), _resumedFrom > 0 ? "r+b" : "wb"));
        if (!_stream || std::fseek(_stream.get(), _resumedFrom, SEEK_SET) != 0)
            throw std::runtime_error("can't write " + _part);
        if (_resumedFrom > 0)
            Set(CURLOPT_RANGE, (std::to_string(_resumedFrom) + "-").c_str());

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
        Set(CURLOPT_XFERINFODATA, this);
        Set(CURLOPT_NOPROGRESS, 0L);
    }
    ~FileTransfer() override
    {
        const bool isDiskFull = std::ferror(_stream.get()); // leave the disk space to saved data
        if (!_download->canResume || _isTooLong || isDiskFull || Status() == RangeNotSatisfiable)
            std::remove(_part.c_str()); // after success it has been renamed
    }

    void Commit()
    {
        const bool isOnDisk = std::fflush(_stream.get()) == 0 && fsync(fileno(_stream.get())) == 0;
        if (!isOnDisk || std::rename(_part.c_str(), _download->file.c_str()) != 0)
            throw std::runtime_error("can't write " + _download->file);
    }

private:
    static constexpr int PartialContent = 206, RangeNotSatisfiable = 416; // HTTP status

    static size_t OnReceive(char* bytes, size_t size, size_t count, void* userData)
    {
        auto& self = *static_cast<FileTransfer*>(userData);
        if (self._resumedFrom > 0 && self.Status() != PartialContent)
            self.StartOver();
        self._written += (long long)(size * count);
        self._isTooLong = self._written > self._download->maxBytes;
        return self._isTooLong ? 0 : std::fwrite(bytes, size, count, self._stream.get()) * size;
    }

    // For a server that doesn't support ranges, and sends the whole file.
    void StartOver()
    {
        std::error_code ignored; // a wrong end is found when the file is verified
        std::filesystem::resize_file(_part, 0, ignored);
        std::rewind(_stream.get());
        _resumedFrom = _written = 0;
    }

    // Progress callback: called at least once a second, even if no data arrives.
    static int OnProgress(void* userData, curl_off_t all, curl_off_t received, curl_off_t, curl_off_t)
    {
        const auto& self = *static_cast<FileTransfer*>(userData);
        self._download->allBytes = all > 0 ? self._resumedFrom + all : 0;
        self._download->receivedBytes = self._resumedFrom + received;
        return self._download->isCanceled;
    }

    const std::shared_ptr<Download> _download;
    const std::string _part;
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> _stream{nullptr, std::fclose};
    long long _resumedFrom = 0, _written = 0; // bytes
    bool _isTooLong = false;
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
