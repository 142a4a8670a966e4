#pragma once

#include "engine/core/WorkQueue.h"
#include "sdk/core/channel/KivoChannel.h"
#include <set>

namespace phone
{

// The phone's end of the SDK's channel, in this program. It answers on a thread of its own, one request after
// the other; a headless run waits for it.
class NativeHost : public sdk::INativeBridge, public std::enable_shared_from_this<NativeHost>
{
public:
    // Throws sdk::RemoteCallException for an answer that is an error.
    using Handler = std::function<sdk::KivoValue(const sdk::KivoValue& payload)>;

    // Before the first call. A method without handler is answered with an error at once.
    void Answer(const std::string& method, Handler handler);
    void AnswerInFrames(const std::string& method, Handler handler); // for what has something to show

    void Notify(std::string method, sdk::KivoValue payload); // from any thread

    void PostFrame(sdk::KivoBytes frame) override;
    void SetSink(std::function<void(const sdk::KivoBytes&)> sink) override;
    void Reset() override;

private:
    void Take(const sdk::KivoBytes& frame);
    void Reply(const sdk::RequestMessage& request);
    sdk::ResponseMessage AnswerTo(const sdk::RequestMessage& request) const;
    void Send(const sdk::ChannelMessage& message);

    std::map<std::string, Handler> _handlers;
    std::set<std::string> _inFrames; // the methods that are answered there
    std::mutex _sending;
    std::function<void(const sdk::KivoBytes&)> _sink;
    engine::WorkQueue _queue{"Phone"}; // the last member: its thread uses the others
};

// "sqlite.invoke" on libsqlite3: a connection for each open database.
NativeHost::Handler SqliteAnswers();

} // namespace phone
