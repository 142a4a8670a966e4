#pragma once

#include "engine/core/Later.h"
#include <atomic>
#include <curl/curl.h>
#include <stdexcept>
#include <string>
#include <vector>

// Only for this folder, so that no other one has to know libcurl.
namespace sdk
{

// One talk with a server: libcurl's settings, and what they point to.
class Transfer
{
public:
    // Seconds of real time for all of it, and what is received at most.
    explicit Transfer(float timeout, size_t mostBytes = std::string::npos);
    virtual ~Transfer();
    Transfer(const Transfer&) = delete;

    void Set(CURLoption option, auto value) { Check(curl_easy_setopt(_curl, option, value)); }
    void SetLines(CURLoption option, const std::vector<std::string>& lines);

    CURL* Handle() const { return _curl; }
    const std::string& Received() const { return _received; }
    void Stop() { _isStopped = true; }              // nobody waits for it any more
    bool HasTooMuch() const { return _hasTooMuch; } // to receive, so it was broken off

private:
    static void Check(CURLcode code);
    static size_t Receive(char* part, size_t size, size_t count, void* transfer);

    CURL* _curl = curl_easy_init();
    std::vector<curl_slist*> _lists;
    const size_t _mostBytes;
    std::string _received;
    bool _hasTooMuch = false;
    std::atomic<bool> _isStopped = false;
};

// Carries it out beside the frames. All share one thread of their own, so that a slow server holds up neither
// frames nor the loading of assets. Throws what went wrong.
engine::Task Perform(std::shared_ptr<Transfer> transfer);

// Gives the text back. Throws when it has control characters, with which it could say more to a server than it
// should.
const std::string& OneLine(const std::string& text);

} // namespace sdk
