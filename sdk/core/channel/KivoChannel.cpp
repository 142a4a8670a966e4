/*
 * Matches calls to the native side with their responses and passes notifications to handlers.
 * InvokeAsync stores a future under a new id and posts the request. Incoming frames go from the
 * bridge's thread to the Receiver's worker, which decodes them into the MessageQueue, and from
 * there to the main thread, where Dispatch completes the future with that id or runs the handler.
 * The maps of calls and handlers have no lock because only the main thread uses them; the queue
 * and the diagnostics are shared between threads and lock themselves.
 */
#include "sdk/core/channel/KivoChannel.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Threads.h"
#include "engine/tasks/WorkQueue.h"
#include "engine/values/Format.h"
#include "sdk/core/channel/ChannelDiagnostics.h"
#include "sdk/core/channel/ProtobufChannelCodec.h"
#include "sdk/core/log/FallbackLog.h"
#include "sdk/core/start/PlatformServices.h"

namespace sdk
{

using engine::Future;

// The base class is initialized first, so its text is built before `error` is moved from.
RemoteCallException::RemoteCallException(ChannelError error)
    : std::runtime_error("[" + error.Code + "] " + error.Message), Error(std::move(error))
{
}
ChannelTimeoutException::ChannelTimeoutException(const std::string& method)
    : std::runtime_error("channel invoke timed out: " + method)
{
}
ChannelUnavailableException::ChannelUnavailableException(const std::string& method)
    : std::runtime_error("channel transport not available: " + method)
{
}

// ---------------------------------------------------------------- incoming messages

// Decodes frames on a worker thread. Code there must not wait for a response: that would be decoded on the
// same thread, so it would deadlock.
struct KivoChannel::Receiver
{
    // Written by Dispatch on the main thread and also checked on the bridge's thread, which can
    // still report while the main thread is stuck.
    ChannelDiagnostics diagnostics;
    engine::WorkQueue queue{"KivoChannel"};

    void OnFrameReceived(const KivoBytes& frame, const std::shared_ptr<MessageQueue>& inbox);
};

// Queue of decoded messages for the main thread, numbered in order of arrival.
struct KivoChannel::MessageQueue
{
    KivoChannel* channel; // main thread only; nullptr once it is destroyed
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::pair<long long, ChannelMessage>> messages;
    long long lastNumber = 0;

    static void QueueMessage(const std::shared_ptr<MessageQueue>& inbox, ChannelMessage message)
    {
        // The number is assigned under the same lock that guards the append, so the queue is
        // sorted by number and PopMessage needs to look only at the front.
        std::unique_lock lock(inbox->mutex);
        const long long number = ++inbox->lastNumber;
        inbox->messages.emplace_back(number, std::move(message));
        inbox->changed.notify_one();
        lock.unlock();
        // Captures the inbox, not the channel, so a call that runs after the channel's destruction
        // finds a null pointer and does nothing.
        engine::PostToMain([inbox, number] {
            if (inbox->channel)
                inbox->channel->DispatchUpTo(number);
        });
    }

    // Returns the next message up to this number. Later ones, such as a fast response to a request made
    // meanwhile, are left for the next game frame, so that runs are deterministic.
    std::optional<ChannelMessage> PopMessage(long long number)
    {
        std::lock_guard lock(mutex);
        // With 4, 5 and 6 queued, a call for 5 takes 4 and 5 and leaves 6 to its own posted call.
        // If WaitFor has already taken the messages, the posted call finds nothing to do.
        if (messages.empty() || messages.front().first > number)
            return {};
        ChannelMessage message = std::move(messages.front().second);
        messages.pop_front();
        return message;
    }

    // Returns false if there is no message by then.
    bool Wait(std::chrono::steady_clock::time_point until)
    {
        std::unique_lock lock(mutex);
        // The condition is checked before waiting, so messages that came earlier count at once,
        // and a spurious wakeup doesn't end the wait.
        return changed.wait_until(lock, until, [this] { return !messages.empty(); });
    }
};

static std::optional<ChannelMessage> TryDecode(const KivoBytes& frame)
{
    // A bad frame is logged and dropped so that the following ones still get through. If it was a
    // response, its caller runs into the timeout.
    try
    {
        return ProtobufChannelCodec::Decode(frame);
    }
    catch (const ProtobufChannelCodecException& error)
    {
        FallbackLog::W(
            engine::Format("drop undecodable inbound frame ({0} bytes): {1}", frame.size(), error.what()),
            "KivoChannel");
        return {};
    }
}

static std::string MethodOf(const ChannelMessage& message)
{
    return std::visit([](const auto& it) { return it.Method; }, message);
}

void KivoChannel::Receiver::OnFrameReceived(const KivoBytes& frame,
                                            const std::shared_ptr<MessageQueue>& inbox)
{
    diagnostics.ReportStallIfAny(std::chrono::steady_clock::now());
    // The frame is captured by copy, since the worker may decode it after this callback has
    // returned.
    queue.Post([frame, inbox] {
        if (std::optional<ChannelMessage> message = TryDecode(frame))
            MessageQueue::QueueMessage(inbox, std::move(*message));
    });
}

// ---------------------------------------------------------------- KivoChannel

KivoChannel::KivoChannel() : KivoChannel(PlatformServices::Find<INativeBridge>()) {}

KivoChannel::KivoChannel(std::shared_ptr<INativeBridge> bridge)
    : _bridge(std::move(bridge)), _inbox(std::make_shared<MessageQueue>(this)),
      _receiver(std::make_shared<Receiver>())
{
    Logger::I(engine::Format("DefaultKivoChannel Created available:{0}", Connect()));
}

// Returns whether messages can be exchanged. The native library may fail at first, such as while it is loaded.
bool KivoChannel::Connect()
{
    if (_isConnected || !_bridge || !_receiver) // no receiver: the channel is being destroyed
        return _isConnected;
    auto receive = [known = std::weak_ptr(_receiver), inbox = _inbox](const KivoBytes& frame) {
        if (auto receiver = known.lock()) // a bridge that fails to reset may still call this later
            receiver->OnFrameReceived(frame, inbox);
    };
    try
    {
        // If this throws, the flag stays false: the next call tries again, and the destructor
        // doesn't reset a bridge that was never connected.
        _bridge->SetSink(receive);
        _isConnected = true;
    }
    catch (const std::exception& error)
    {
        Logger::E("The native bridge can't be used", "KivoChannel", &error);
    }
    return _isConnected;
}

KivoChannel::~KivoChannel()
{
    // Comes first so that dispatches already posted to the main thread no longer reach this
    // object.
    _inbox->channel = nullptr;
    try
    {
        if (std::exchange(_isConnected, false))
            _bridge->Reset();
    }
    catch (const std::exception& error)
    {
        Logger::E("The native bridge can't be reset", "KivoChannel", &error);
    }
    // From here on Connect returns false, so code that reacts to a failed call below with a new
    // call gets ChannelUnavailableException instead of leaving another entry in _calls.
    _receiver = nullptr;
    const auto disposed = std::make_exception_ptr(std::runtime_error("KivoChannel disposed"));
    for (const auto& [id, call] : std::map(_calls)) // a copy, as each call removes its own entry
        call.Fail(disposed);
}

Future<KivoValue> KivoChannel::InvokeAsync(std::string method, KivoValue payload, float timeout)
{
    if (!Connect())
        throw ChannelUnavailableException(method);
    const CorrelationId id = "u" + std::to_string(++_lastId);
    // The entry exists before the frame is posted, and `forget` removes it on every way out,
    // including a payload that Encode rejects. A response that arrives after the timeout therefore
    // finds no entry in Dispatch and is ignored.
    Future<ResponseMessage> answer = _calls[id];
    engine::Finally forget([this, id] { _calls.erase(id); });
    _bridge->PostFrame(ProtobufChannelCodec::Encode(RequestMessage{method, id, std::move(payload)}));
    // Any gives the index of what finished first; 1 is the timer.
    const bool isLate = co_await engine::Any(answer, engine::Seconds(timeout)) == 1;
    if (isLate)
        throw ChannelTimeoutException(method);
    const ResponseMessage response = co_await answer;
    if (response.Error)
        throw RemoteCallException(*response.Error);
    co_return response.Result.value_or(KivoValue());
}

std::shared_ptr<void> KivoChannel::OnNotify(const std::string& method, Handler handler)
{
    // The map holds only a weak_ptr, so the caller's pointer is the sole owner. Releasing an old
    // pointer after another handler has taken its place doesn't affect the new one.
    auto kept = std::make_shared<Handler>(std::move(handler));
    _handlers[method] = kept;
    return kept;
}

void KivoChannel::DispatchUpTo(long long number)
{
    while (std::optional<ChannelMessage> message = _inbox->PopMessage(number))
        Dispatch(std::move(*message));
}

void KivoChannel::Dispatch(ChannelMessage message)
{
    using Now = std::chrono::steady_clock;
    ChannelDiagnostics& diagnostics = _receiver->diagnostics;
    diagnostics.BeginDispatch(MethodOf(message), Now::now());
    // Runs on every way out, even by an exception, so that a finished dispatch isn't later taken
    // for a stalled one.
    engine::Finally end([&] { diagnostics.EndDispatch(Now::now()); });
    if (auto* response = std::get_if<ResponseMessage>(&message))
    {
        if (auto call = _calls.find(response->Id); call != _calls.end())
            Future(call->second)(std::move(*response)); // a copy, as the call removes its own entry
    }
    else if (auto* request = std::get_if<RequestMessage>(&message))
    {
        // Requests from the native side have no handlers here. The error carries the request's id,
        // so the other side can match it to its call instead of waiting in vain.
        const ChannelError error{"unhandled", "no handler registered for " + request->Method, {}};
        _bridge->PostFrame(
            ProtobufChannelCodec::Encode(ResponseMessage{request->Method, request->Id, {}, error}));
    }
    else if (auto* notify = std::get_if<NotifyMessage>(&message))
        Notify(*notify);
}

void KivoChannel::Notify(const NotifyMessage& message)
{
    auto known = _handlers.find(message.Method);
    // The locked pointer keeps the handler alive while it runs, even if it drops its own
    // registration.
    std::shared_ptr<Handler> handler = known == _handlers.end() ? nullptr : known->second.lock();
    if (!handler)
        return Logger::W("DispatchInboundNotifyAsync handler is null");
    // An exception ends here so that the remaining messages in DispatchUpTo are still dispatched.
    try
    {
        (*handler)(message.Payload);
    }
    catch (const std::exception& error)
    {
        Logger::W("DispatchInboundNotifyAsync handler failed", "", &error);
    }
}

bool KivoChannel::WaitFor(const engine::Task& task, float seconds)
{
    const auto until =
        std::chrono::steady_clock::now() + std::chrono::duration_cast<std::chrono::steady_clock::duration>(
                                               std::chrono::duration<float>(seconds));
    while (task.Running())
    {
        if (!_inbox->Wait(until))
            return false;
        // The main thread is blocked, so the posted calls can't run. Hence this takes all queued
        // messages, whatever their number. The deadline matters only while the queue is empty.
        DispatchUpTo(std::numeric_limits<long long>::max());
    }
    return true;
}

} // namespace sdk
