#pragma once

#include "engine/tasks/Future.h"
#include <atomic>
#include <curl/curl.h>
#include <stdexcept>
#include <string>
#include <vector>

// Only for this folder, so that the rest of the SDK doesn't depend on libcurl.
namespace sdk
{

// A libcurl request (easy handle), with the data that its options point to.
class Transfer
{
public:
    // `timeout` is in seconds for the whole transfer; 0: no limit. A response of more than `maxBytes` is an error.
    explicit Transfer(float timeout, size_t maxBytes = std::string::npos);
    virtual ~Transfer();
    Transfer(const Transfer&) = delete;

    void Set(CURLoption option, auto value) { Check(curl_easy_setopt(_curl, option, value)); }
    void SetWebUrl(const std::string& url); // only HTTP and HTTPS, also after redirects
    void SetLines(CURLoption option, const std::vector<std::string>& lines);

    CURL* Handle() const { return _curl; }
    int Status() const; // of the HTTP response; 0 without one
    const std::string& Received() const { return _received; }
    void Stop() { _isStopped = true; }                  // aborts the transfer when the next data arrives
    bool ExceedsLimit() const { return _exceedsLimit; } // aborted, since the response is larger than maxBytes
    bool IsStopped() const { return _isStopped; }

private:
    static void Check(CURLcode code);
    static size_t Receive(char* part, size_t size, size_t count, void* transfer);

    CURL* _curl = curl_easy_init();
    std::vector<curl_slist*> _lists;
    const size_t _maxBytes;
    std::string _received;
    bool _exceedsLimit = false;
    std::atomic<bool> _isStopped = false;
};

// Runs the transfer in the background, and throws on failure. All transfers share a thread of their own, so
// a slow server blocks neither frames nor the loading of assets.
engine::Task Perform(std::shared_ptr<Transfer> transfer);

// Returns `text`, or throws if it has control characters, which could inject headers or commands.
const std::string& CheckSingleLine(const std::string& text);

} // namespace sdk
