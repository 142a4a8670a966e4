/*
 * Takes encoded requests, runs their handlers and sends back responses and notifications.
 * PostFrame queues a frame for the worker thread, where HandleFrame decodes it and either replies
 * at once or posts the request to the main thread. The handler maps are read without a lock, which
 * is why registration must be finished by then. Only the sink is guarded, as both threads may
 * send.
 */
#include "phone/NativeHost.h"

#include "engine/tasks/Threads.h"
#include "sdk/core/channel/ProtobufChannelCodec.h"

namespace phone
{

using namespace sdk;

void NativeHost::AddHandler(const std::string& method, Handler handler)
{
    _handlers[method] = std::move(handler);
}

void NativeHost::AddMainThreadHandler(const std::string& method, Handler handler)
{
    AddHandler(method, std::move(handler));
    _mainThreadMethods.insert(method);
}

void NativeHost::Notify(std::string method, KivoValue payload)
{
    Send(NotifyMessage{std::move(method), std::move(payload)});
}

void NativeHost::PostFrame(KivoBytes frame)
{
    _queue.Post([this, frame = std::move(frame)] { HandleFrame(frame); });
}

void NativeHost::SetSink(std::function<void(const KivoBytes&)> sink)
{
    std::lock_guard lock(_sinkMutex);
    _sink = std::move(sink);
}

void NativeHost::Reset()
{
    // Without a sink, Send drops its frames, while requests already queued still run their
    // handlers.
    SetSink({});
}

void NativeHost::HandleFrame(const KivoBytes& frame)
{
    const ChannelMessage message = ProtobufChannelCodec::Decode(frame);
    const auto* request = std::get_if<RequestMessage>(&message);
    if (request && _mainThreadMethods.contains(request->Method))
        engine::PostToMain([self = weak_from_this(), request = *request] {
            if (auto host = self.lock())
                host->Reply(request);
        });
    else if (request)
        Reply(*request);
}

static ResponseMessage Failed(const RequestMessage& request, ChannelError error)
{
    return {request.Method, request.Id, {}, std::move(error)};
}

ResponseMessage NativeHost::HandleRequest(const RequestMessage& request) const
{
    auto handler = _handlers.find(request.Method);
    if (handler == _handlers.end())
        return Failed(request, {"not_implemented", "this phone has no " + request.Method, {}});
    try
    {
        return {request.Method, request.Id, handler->second(request.Payload), {}};
    }
    catch (const RemoteCallException& error)
    {
        return Failed(request, error.Error);
    }
    catch (const std::exception& error)
    {
        return Failed(request, {"error", error.what(), {}});
    }
}

// Always sends a response: if the result can't be encoded, an error.
void NativeHost::Reply(const RequestMessage& request)
{
    try
    {
        Send(HandleRequest(request));
    }
    catch (const std::invalid_argument& error)
    {
        Send(Failed(request, {"error", error.what(), {}}));
    }
}

void NativeHost::Send(const ChannelMessage& message)
{
    const KivoBytes frame = ProtobufChannelCodec::Encode(message);
    // Held during the call, so once SetSink returns, the old sink is no longer running. The sink
    // must therefore not call SetSink or Notify itself, which would deadlock.
    std::lock_guard lock(_sinkMutex);
    if (_sink)
        _sink(frame);
}

} // namespace phone
