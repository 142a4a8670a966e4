#pragma once

#include "engine/tasks/WorkQueue.h"
#include "sdk/core/channel/KivoChannel.h"
#include <set>

namespace phone
{

// The native side of KivoChannel, within this process. Handlers run one at a time on a worker thread; in a
// headless run, each game frame waits for them. All requests are handled before the host is deleted, since they
// may save data.
class NativeHost : public sdk::INativeBridge, public std::enable_shared_from_this<NativeHost>
{
public:
    // Returns the result, or throws sdk::RemoteCallException to respond with an error.
    using Handler = std::function<sdk::KivoValue(const sdk::KivoValue& payload)>;

    // Register all handlers before the first request. Requests without a handler fail with
    // "not_implemented".
    void AddHandler(const std::string& method, Handler handler);
    void AddMainThreadHandler(const std::string& method, Handler handler); // for UI

    void Notify(std::string method, sdk::KivoValue payload); // thread-safe

    void PostFrame(sdk::KivoBytes frame) override;
    void SetSink(std::function<void(const sdk::KivoBytes&)> sink) override;
    void Reset() override;

private:
    void HandleFrame(const sdk::KivoBytes& frame);
    void Reply(const sdk::RequestMessage& request);
    sdk::ResponseMessage HandleRequest(const sdk::RequestMessage& request) const;
    void Send(const sdk::ChannelMessage& message);

    std::map<std::string, Handler> _handlers;
    std::set<std::string> _mainThreadMethods; // methods with handlers for the main thread
    std::mutex _sinkMutex;
    std::function<void(const sdk::KivoBytes&)> _sink;
    engine::WorkQueue _queue{"Phone"}; // the last member: its thread uses the others
};

} // namespace phone
