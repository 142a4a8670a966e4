#include "sdk/core/web/Transfer.h"

#include "engine/tasks/Threads.h"
#include "engine/tree/Service.h"
#include <algorithm>
#include <atomic>
#include <cmath>
#include <csignal>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

namespace sdk
{

Transfer::Transfer(float timeout, size_t maxBytes) : _maxBytes(maxBytes)
{
    Set(CURLOPT_TIMEOUT_MS, std::lround(std::ceil(timeout * 1000)));
    Set(CURLOPT_CONNECTTIMEOUT, 30L);
    Set(CURLOPT_TCP_KEEPALIVE, 1L); // ends a transfer without time limit if the connection is dead
    Set(CURLOPT_NOSIGNAL, 1L);      // required in programs with several threads
    Set(CURLOPT_MAXREDIRS, 10L);
    Set(CURLOPT_QUICK_EXIT, 1L); // a timeout doesn't wait for the DNS lookup to end
    Set(CURLOPT_WRITEFUNCTION, Receive);
    Set(CURLOPT_WRITEDATA, this);
}

Transfer::~Transfer()
{
    curl_easy_cleanup(_curl);
    for (curl_slist* list : _lists)
        curl_slist_free_all(list);
}

void Transfer::SetWebUrl(const std::string& url)
{
    Set(CURLOPT_URL, url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
}

void Transfer::SetLines(CURLoption option, const std::vector<std::string>& lines)
{
    curl_slist* list = nullptr;
    for (const std::string& line : lines)
        list = curl_slist_append(list, line.c_str());
    _lists.push_back(list);
    Set(option, list);
}

int Transfer::Status() const
{
    long status = 0;
    curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
    return int(status);
}

void Transfer::Check(CURLcode code)
{
    if (code != CURLE_OK)
        throw std::runtime_error(curl_easy_strerror(code));
}

size_t Transfer::Receive(char* part, size_t size, size_t count, void* transfer)
{
    auto& self = *static_cast<Transfer*>(transfer);
    self._exceedsLimit = size * count > self._maxBytes - self._received.size();
    if (self._exceedsLimit || self._isStopped)
        return 0; // aborts the transfer
    self._received.append(part, size * count);
    return size * count;
}

const std::string& CheckSingleLine(const std::string& text)
{
    if (std::ranges::any_of(text, [](unsigned char letter) { return letter < ' ' || letter == 127; }))
        throw std::invalid_argument("a text that must be a single line has control characters");
    return text;
}

// ---------------------------------------------------------------- the thread

namespace
{

class TransferThread
{
public:
    ~TransferThread()
    {
        _isStopping = true;
        curl_multi_wakeup(_multi);
        _thread.join();
        for (const auto& [curl, running] : _running)
            curl_multi_remove_handle(_multi, curl);
        curl_multi_cleanup(_multi);
    }

    engine::Future<CURLcode> Begin(std::shared_ptr<Transfer> transfer)
    {
        engine::Future<CURLcode> result;
        std::lock_guard lock(_mutex);
        _new.push_back({engine::TrackBackgroundWork(), std::move(transfer), result});
        curl_multi_wakeup(_multi);
        return result;
    }

private:
    struct Running
    {
        std::shared_ptr<void> work; // counts as background work until the transfer is released
        std::shared_ptr<Transfer> transfer;
        engine::Future<CURLcode> result;
    };

    void Run()
    {
        sigset_t sigpipe; // blocked, so that a closed connection is an error and doesn't end the program
        sigemptyset(&sigpipe);
        sigaddset(&sigpipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &sigpipe, nullptr);
        while (!_isStopping)
        {
            AddNew();
            int count = 0;
            curl_multi_perform(_multi, &count);
            while (const CURLMsg* message = curl_multi_info_read(_multi, &count))
                End(message->easy_handle, message->data.result);
            curl_multi_poll(_multi, nullptr, 0, OneHour, nullptr); // or until there is data or a wakeup
        }
    }

    void AddNew()
    {
        std::lock_guard lock(_mutex);
        for (Running& running : std::exchange(_new, {}))
        {
            CURL* curl = running.transfer->Handle();
            curl_multi_add_handle(_multi, curl);
            _running.emplace(curl, std::move(running));
        }
    }

    void End(CURL* curl, CURLcode result)
    {
        curl_multi_remove_handle(_multi, curl);
        Running ended = std::move(_running.extract(curl).mapped());
        ended.transfer.reset(); // first, so that the caller, which may try again at once, is the only owner
        ended.result(result);
    }

    static constexpr int OneHour = 3600'000; // ms

    std::mutex _mutex;
    std::vector<Running> _new;
    std::map<CURL*, Running> _running;
    std::atomic<bool> _isStopping = false;
    CURLM* _multi = curl_multi_init();
    std::thread _thread{[this] { Run(); }}; // the last member, since the thread uses the others
};

} // namespace

engine::Task Perform(std::shared_ptr<Transfer> transfer)
{
    CURLcode result = co_await engine::The<TransferThread>().Begin(transfer);
    if (transfer->IsStopped()) // nobody waits for the result
        co_return;
    if (transfer->ExceedsLimit())
        throw std::runtime_error("the answer is too long");
    if (result == CURLE_HTTP_RETURNED_ERROR)
        throw std::runtime_error("the server answered " + std::to_string(transfer->Status()));
    if (result != CURLE_OK)
        throw std::runtime_error(curl_easy_strerror(result));
}

} // namespace sdk
