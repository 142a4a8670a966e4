#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "sdk/core/channel/ChannelMessage.h"
#include <functional>
#include <map>
#include <stdexcept>

namespace sdk
{

// The far end of the channel, which the phone gives (see start/Phone.h): a frame goes out, frames come back.
class INativeBridge
{
public:
    virtual ~INativeBridge() = default;
    virtual void PostFrame(KivoBytes frame) = 0; // returns at once

    // Called on any thread, but for one frame after the other. Reset ends that: once it has returned, the
    // sink isn't called any more.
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

// Calls to the phone's own side and notifications from it. It knows no method. For the main thread, on which
// answers and notifications arrive, too: frames are read on a thread of their own, and the next frame of the
// game finds them. In a headless run that frame waits for them, so every run is the same.
class KivoChannel : public engine::Service
{
public:
    static constexpr float DefaultTimeout = 30; // seconds of game time: a game that stands still waits

    static KivoChannel& Shared() { return engine::The<KivoChannel>(); } // to the phone
    KivoChannel();
    explicit KivoChannel(std::shared_ptr<INativeBridge> bridge); // null: every call fails as unavailable
    ~KivoChannel() override;

    // Throws one of the three above, or std::invalid_argument for a payload that can't be sent.
    engine::Later<KivoValue> InvokeAsync(std::string method, KivoValue payload = KivoMap(),
                                         float timeout = DefaultTimeout);

    // One handler for each method, the latest, for as long as the result is kept.
    [[nodiscard]] std::shared_ptr<void> OnNotify(const std::string& method,
                                                 std::function<void(const KivoValue& payload)> handler);

    // Takes answers within this call until `task` is over; false when that takes longer than `seconds` of
    // real time. Only where no frame comes soon enough: at the start, where a chain of calls would cost a
    // frame each, and at the end.
    bool WaitFor(const engine::Task& task, float seconds = 5);

private:
    struct Context;
    struct Inbox;
    using Handler = std::function<void(const KivoValue&)>;

    void TakeUpTo(long long number);
    void Take(ChannelMessage message);
    void Notify(const NotifyMessage& message);

    const std::shared_ptr<INativeBridge> _bridge;
    const std::shared_ptr<Inbox> _inbox;
    std::unique_ptr<Context> _context;
    std::map<CorrelationId, engine::Later<ResponseMessage>> _calls;
    std::map<std::string, std::weak_ptr<Handler>> _handlers;
    long long _lastId = 0;
    bool _isOver = false;
};

} // namespace sdk
