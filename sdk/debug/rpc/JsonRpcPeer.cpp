#include "sdk/debug/rpc/JsonRpcPeer.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Texts.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include <algorithm>
#include <cmath>
#include <utility>

namespace sdk
{

using engine::Future;
using engine::Task;

JsonRpcException::JsonRpcException(int code, const std::string& message, KivoValue data)
    : std::runtime_error(message), Code(code), DataObject(std::move(data))
{
}

JsonRpcPeer::JsonRpcPeer(std::unique_ptr<IJsonRpcTransport> transport, bool strictProtocolChecks)
    : _transport(std::move(transport)), _strict(strictProtocolChecks)
{
    _transport->OnTextMessage.Connect(this, &JsonRpcPeer::OnMessage);
    _transport->OnClosed.Connect(this, &JsonRpcPeer::Close);
}

JsonRpcPeer::~JsonRpcPeer()
{
    Close();
}

void JsonRpcPeer::Close()
{
    _transport->OnTextMessage.Disconnect(this);
    const auto pending = std::exchange(_pending, {});
    Done(true); // first, so that requests which are sent in reaction to the failed ones fail, too
    for (const auto& [id, response] : pending)
        response({});
}

void JsonRpcPeer::RegisterMethod(const std::string& name, Method method)
{
    if (name.empty() || !method)
        throw std::invalid_argument("method name required");
    _methods[name] = std::move(method);
}

// ---------------------------------------------------------------- outgoing requests

// Throws the error that a response has instead of a result.
static KivoValue ResultOf(const KivoMap& response)
{
    if (const KivoMap* error = response["error"].If<KivoMap>())
    {
        const std::int64_t code = (*error)["code"].ToInt(-32000);
        throw JsonRpcException(int(code) == code ? int(code) : -32000,
                               error->Find("message") ? (*error)["message"].ToText() : "Server error",
                               (*error)["data"]);
    }
    if (!response.Find("result"))
        throw JsonRpcException(-32603, "Missing result");
    return response["result"];
}

Future<KivoValue> JsonRpcPeer::SendRequest(std::string method, KivoValue parameters, float timeout)
{
    if (method.empty())
        throw std::invalid_argument("method required");
    if (!Done.Running())
        throw std::runtime_error("JSON-RPC connection closed");
    const std::int64_t id = ++_lastId;
    Future<KivoValue> response = _pending[id];
    KivoMap request{{"jsonrpc", "2.0"}, {"method", method}};
    if (!parameters.IsNull())
        request.Set("params", std::move(parameters));
    request.Set("id", id);
    _transport->SendText(engine::ToJson(KivoValue(std::move(request))));

    std::vector<Task> ends{response};
    if (timeout > 0)
        ends.push_back(engine::RealSeconds(timeout));
    if (co_await engine::Any(ends) == 1)
    {
        _pending.erase(id);
        throw std::runtime_error("JSON-RPC request timeout");
    }
    if (response.Result()->IsNull())
        throw std::runtime_error("JSON-RPC connection closed");
    co_return ResultOf(*response.Result()->If<KivoMap>());
}

KivoMap NormalizeResult(KivoValue result)
{
    if (const KivoMap* map = result.If<KivoMap>())
        return *map;
    if (result.IsNull())
        return {{"status", "success"}};
    return {{"result", std::move(result)}};
}

// Reads the ID of a response. Our IDs are whole numbers, which some peers send back as floating point.
static std::optional<std::int64_t> ParseId(const KivoValue& value)
{
    if (const auto* whole = value.If<std::int64_t>())
        return *whole;
    const auto* real = value.If<double>();
    if (!real || !(*real >= -0x1p63 && *real < 0x1p63) || std::abs(std::fmod(*real, 1)) >= 1e-7)
        return {};
    return std::int64_t(*real);
}

// Returns false if the message is no response.
bool JsonRpcPeer::HandleResponse(const KivoValue& message)
{
    const KivoMap* members = message.If<KivoMap>();
    if (!members || (!members->Find("result") && !members->Find("error")))
        return false;
    auto id = ParseId((*members)["id"]);
    auto request = id ? _pending.find(*id) : _pending.end();
    if (request == _pending.end()) // a late or duplicate response
        return true;
    Future<KivoValue> waiting = request->second;
    _pending.erase(request);
    waiting(message);
    return true;
}

// ---------------------------------------------------------------- incoming messages

static KivoValue MakeErrorResponse(const KivoValue& id, const JsonRpcException& error)
{
    KivoMap members{{"code", error.Code}, {"message", error.what()}};
    if (!error.DataObject.IsNull())
        members.Set("data", error.DataObject);
    return KivoMap{{"jsonrpc", "2.0"}, {"error", members}, {"id", id}};
}

static KivoValue InvalidRequest(const KivoValue& id = {})
{
    return MakeErrorResponse(id, {-32600, "Invalid request"});
}

// Whether requests have already taken so much time of this frame that the next one must wait.
bool JsonRpcPeer::IsFrameFull()
{
    constexpr std::chrono::milliseconds TimePerFrame(4);
    const auto now = std::chrono::steady_clock::now();
    if (std::exchange(_frame, engine::Clock::FrameNumber()) != engine::Clock::FrameNumber())
        _frameBegin = now;
    return now - _frameBegin >= TimePerFrame;
}

// Handles a message or a batch. Keeps a Ref, as the peer may be destroyed while a method runs.
Task JsonRpcPeer::OnMessage(std::string text, std::shared_ptr<void> token)
{
    Log::I("JsonRpcPeer received: " + RedactSecrets(text, 500));
    const engine::Ref<JsonRpcPeer> still = this;
    KivoValue message;
    if (const engine::JsonResult read = engine::FromJson(text, message); !read)
    {
        _transport->SendText(engine::ToJson(MakeErrorResponse({}, {-32700, "Parse error", read.error})));
        co_return;
    }
    if (HandleResponse(message)) // at once, as running methods may wait for it
        co_return;
    const bool isBatch = message.If<KivoList>() && !message.Items().empty();
    const KivoList parts = isBatch ? message.Items() : KivoList{message};
    const long number = _received++;
    KivoList answers;
    for (const KivoValue& part : parts)
    {
        while (still && (number > _begun || IsFrameFull()))
            co_await engine::RealSeconds(0.01f); // not NextFrame, for which an idle window wouldn't wake up
        if (!still)
            co_return;
        _begun = std::max(_begun, number + 1);
        if (&part == &parts.back())
            token = nullptr; // the transport reads on even if this method never responds
        if (KivoValue answer = co_await Handle(part); !answer.IsNull())
            answers.push_back(std::move(answer));
    }
    if (still && !answers.empty())
        _transport->SendText(engine::ToJson(isBatch ? KivoValue(answers) : answers[0]));
}

Future<KivoValue> JsonRpcPeer::Handle(KivoValue message)
{
    if (HandleResponse(message))
        co_return KivoValue();
    if (const KivoMap* request = message.If<KivoMap>())
        co_return co_await HandleRequest(*request);
    co_return InvalidRequest();
}

static bool IsVersionValid(const KivoValue& version)
{
    if (const auto* text = version.If<std::string>())
        return *text == "2.0";
    return !version.If<bool>() && std::abs(version.ToDouble() - 2) < 1e-4;
}

Future<KivoValue> JsonRpcPeer::HandleRequest(KivoMap request)
{
    const KivoValue& id = request["id"];
    const auto* name = request["method"].If<std::string>();
    if (!name || (_strict && !IsVersionValid(request["jsonrpc"])))
        co_return InvalidRequest(id);

    KivoValue answer;
    try
    {
        auto method = _methods.find(*name);
        if (method == _methods.end())
            throw JsonRpcException(-32601, "Method not found");
        const KivoMap* parameters = request["params"].If<KivoMap>();
        Result result = Method(method->second)(parameters ? *parameters : KivoMap());
        if (const auto* later = std::get_if<Future<KivoValue>>(&result))
            result = co_await *later;
        answer = KivoMap{{"jsonrpc", "2.0"}, {"result", std::get<KivoValue>(result)}, {"id", id}};
    }
    catch (const JsonRpcException& error)
    {
        answer = MakeErrorResponse(id, error);
    }
    catch (const std::exception& error)
    {
        answer = MakeErrorResponse(id, {-32603, "Internal error", error.what()});
    }
    co_return id.IsNull() ? KivoValue() : answer; // a request without ID is a notification
}

} // namespace sdk
