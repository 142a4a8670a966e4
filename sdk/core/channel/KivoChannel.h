#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "sdk/core/channel/ChannelMessage.h"
#include <functional>
#include <map>
#include <stdexcept>

namespace sdk
{

// Transport to the native side, registered with PlatformServices::Register. A frame is one encoded message.
class INativeBridge
{
public:
    virtual ~INativeBridge() = default;
    virtual void PostFrame(KivoBytes frame) = 0; // returns at once

    // `sink` receives the incoming frames, on any thread but one at a time. It is not called any more once
    // Reset has returned.
    virtual void SetSink(std::function<void(const KivoBytes&)> sink) = 0;
    virtual void Reset() = 0;
};

struct RemoteCallException : std::runtime_error
{
    explicit RemoteCallException(ChannelError error);
    ChannelError Error;
};
struct ChannelTimeoutException : std::runtime_error
{
    explicit ChannelTimeoutException(const std::string& method);
};
struct ChannelUnavailableException : std::runtime_error
{
    explicit ChannelUnavailableException(const std::string& method);
};

// Calls methods of the native side and receives its notifications. Main thread only.
//
// Incoming messages are decoded on a worker thread and dispatched on the main thread in the next game frame.
// In a headless run that game frame waits for them, so runs are deterministic.
class KivoChannel : public engine::Service
{
public:
    static constexpr float DefaultTimeout = 30; // seconds of game time, which stops while the game is paused

    static KivoChannel& Shared() { return engine::The<KivoChannel>(); }
    KivoChannel(); // uses the bridge from PlatformServices::Find

    // Calls fail with ChannelUnavailableException if the bridge is null, and for as long as its SetSink throws:
    // each call tries that again.
    explicit KivoChannel(std::shared_ptr<INativeBridge> bridge);
    ~KivoChannel() override;

    bool HasBridge() const { return bool(_bridge); }

    // Returns the result of the method. Throws RemoteCallException, ChannelTimeoutException,
    // ChannelUnavailableException, or std::invalid_argument for a payload that can't be encoded.
    engine::Future<KivoValue> InvokeAsync(std::string method, KivoValue payload = KivoMap(),
                                          float timeout = DefaultTimeout);

    // Sets the notification handler of a method and replaces the previous one. It is called for as long as
    // the returned pointer is kept.
    [[nodiscard]] std::shared_ptr<void> OnNotify(const std::string& method,
                                                 std::function<void(const KivoValue& payload)> handler);

    // Blocks until `task` has ended and dispatches messages meanwhile. Returns false after a timeout of
    // `seconds` of real time. Only for startup, where a chain of calls would take a game frame each, and for
    // shutdown, when there are no more frames.
    bool WaitFor(const engine::Task& task, float seconds = 5);

private:
    struct Receiver;
    struct MessageQueue;
    using Handler = std::function<void(const KivoValue&)>;

    bool Connect();
    void DispatchUpTo(long long number);
    void Dispatch(ChannelMessage message);
    void Notify(const NotifyMessage& message);

    const std::shared_ptr<INativeBridge> _bridge;
    const std::shared_ptr<MessageQueue> _inbox;
    std::shared_ptr<Receiver> _receiver;
    std::map<CorrelationId, engine::Future<ResponseMessage>> _calls;
    std::map<std::string, std::weak_ptr<Handler>> _handlers;
    long long _lastId = 0;
    bool _isConnected = false;
};

} // namespace sdk
