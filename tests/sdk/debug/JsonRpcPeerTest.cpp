#include "sdk/debug/rpc/JsonRpcPeer.h"

#include "kit/Player.h"
#include <gtest/gtest.h>
#include <thread>

namespace sdk
{

using engine::Future;

namespace
{
struct FakeTransport : IJsonRpcTransport
{
    std::vector<std::string>& sent;
    explicit FakeTransport(std::vector<std::string>& sent) : sent(sent) {}
    void SendText(std::string message) override { sent.push_back(std::move(message)); }
};

Future<KivoValue> RespondLater(KivoMap parameters)
{
    co_await engine::Seconds(0.1f);
    if (parameters.Find("fail"))
        throw JsonRpcException(7, "not today", "rain");
    co_return parameters["say"];
}

engine::Task Ask(engine::Ref<JsonRpcPeer> peer, float timeout, std::string* result)
{
    try
    {
        *result = (co_await peer->SendRequest("ask", {}, timeout)).ToText("nothing");
    }
    catch (const JsonRpcException& error)
    {
        *result = engine::ToText(error.Code) + " " + error.what() + " " + error.DataObject.ToText();
    }
    catch (const std::exception& error)
    {
        *result = error.what();
    }
}
} // namespace

struct JsonRpcPeerTest : testing::Test
{
    engine::Player player;
    std::vector<std::string> sent;
    std::unique_ptr<FakeTransport> transport = std::make_unique<FakeTransport>(sent);
    engine::Ref<FakeTransport> connection = *transport;
    JsonRpcPeer peer{std::move(transport)};

    JsonRpcPeerTest()
    {
        peer.RegisterMethod("soon", RespondLater);
        peer.RegisterMethod("count", [](const KivoMap& parameters) { return parameters.Count(); });
        peer.RegisterMethod("break", [](const KivoMap&) -> KivoValue { throw std::runtime_error("broken"); });
    }

    std::string Answer(const std::string& text)
    {
        connection->OnTextMessage(text, nullptr);
        player.Wait(0.3f);
        std::string all;
        for (const std::string& one : std::exchange(sent, {}))
            all += one;
        return all;
    }
};

static std::string Error(const std::string& code, const std::string& id = "null")
{
    return R"({"jsonrpc":"2.0","error":{"code":)" + code + R"(},"id":)" + id + "}";
}

TEST_F(JsonRpcPeerTest, RespondsToValidAndInvalidRequests)
{
    const std::string invalid = R"(-32600,"message":"Invalid request")";
    const std::string unknown = R"(-32601,"message":"Method not found")";
    const std::vector<std::pair<std::string, std::string>> cases{
        {R"({"jsonrpc":"2.0","method":"count","params":{"a":1,"b":2},"id":7.0})",
         R"({"jsonrpc":"2.0","result":2,"id":7.0})"},
        {R"({"jsonrpc":2,"method":"count","params":[1,2],"id":"x"})",
         R"({"jsonrpc":"2.0","result":0,"id":"x"})"},
        {R"({"jsonrpc":"2.0","method":"soon","id":1})", R"({"jsonrpc":"2.0","result":null,"id":1})"},
        {R"({"jsonrpc":"2.0","method":"soon","params":{"fail":1},"id":1})",
         Error(R"(7,"message":"not today","data":"rain")", "1")},
        {R"({"jsonrpc":"2.0","method":"break","id":1})",
         Error(R"(-32603,"message":"Internal error","data":"broken")", "1")},
        {R"({"jsonrpc":"2.0","method":"none","id":1})", Error(unknown, "1")},
        {R"({"jsonrpc":"2.0","method":"none"})", ""},
        {R"({"jsonrpc":"2.0","method":"break","id":null})", ""},
        {R"({"jsonrpc":"2","method":"count","id":1})", Error(invalid, "1")},
        {R"({"jsonrpc":"2.0","method":5})", Error(invalid)},
        {"[]", Error(invalid)},
        {"7", Error(invalid)},
        {R"([1,{"jsonrpc":"2.0","method":"none"}])", "[" + Error(invalid) + "]"},
        {R"([{"jsonrpc":"2.0","method":"none"}])", ""},
        {R"({"result":1,"id":99})", ""},
    };
    for (const auto& [text, answer] : cases)
        EXPECT_EQ(Answer(text), answer) << text;
}

// A tool that sends many requests must not slow the game down, in one message or in several.
TEST_F(JsonRpcPeerTest, RequestsTakeOnlySomeTimeOfEachFrame)
{
    int calls = 0;
    peer.RegisterMethod("work", [&](const KivoMap&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return ++calls;
    });
    const std::string request = R"({"jsonrpc":"2.0","method":"work","id":1})";
    std::string batch = "[" + request;
    for (int i = 1; i < 20; ++i)
        batch += "," + request;
    const auto token = std::make_shared<int>();
    for (const std::string& message : {batch + "]", batch + "]", request, request, request})
        connection->OnTextMessage(message, token);

    int most = calls;
    while (sent.size() < 5)
    {
        EXPECT_EQ(token.use_count(), 6 - long(sent.size())) << "waiting messages keep their tokens";
        const int before = calls;
        player.Wait(1 / 60.f);
        ASSERT_GT(calls, before);
        most = std::max(most, calls - before);
    }
    EXPECT_LE(most, 4);
    EXPECT_EQ(calls, 43);
    EXPECT_EQ(sent.back(), R"({"jsonrpc":"2.0","result":43,"id":1})") << "not in the order of the messages";
}

// Methods that never end must not keep the transport from reading on, nor requests delay a response.
TEST_F(JsonRpcPeerTest, RunningAndWaitingRequestsDontBlockTheConnection)
{
    peer.RegisterMethod("hang", [](const KivoMap&) { return Future<KivoValue>(); });
    peer.RegisterMethod("work", [](const KivoMap&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return 1;
    });
    const auto token = std::make_shared<int>();
    connection->OnTextMessage(R"({"jsonrpc":"2.0","method":"hang","id":1})", token);
    EXPECT_EQ(token.use_count(), 1);

    std::string result;
    Ask(peer, 1, &result);
    for (int i = 0; i < 2; ++i)
        connection->OnTextMessage(R"({"jsonrpc":"2.0","method":"work","id":1})", token);
    EXPECT_GT(token.use_count(), 1) << "no request waits for the next frame";
    connection->OnTextMessage(R"({"jsonrpc":"2.0","result":"yes","id":1})", token);
    EXPECT_EQ(result, "yes");
    player.Wait(0.1f);
}

TEST_F(JsonRpcPeerTest, RejectsInvalidAndTooDeepMessages)
{
    for (const std::string& text : {std::string("{"), std::string("\"\\"), std::string("\"\xff\""),
                                    std::string(100'000, '[') + std::string(100'000, ']')})
        EXPECT_NE(Answer(text).find("-32700"), std::string::npos) << text.substr(0, 50);
}

TEST_F(JsonRpcPeerTest, ReadsLongLists)
{
    std::string answer;
    Ask(peer, 10, &answer);
    std::string numbers = "0";
    for (int i = 1; i < 30'000; ++i)
        numbers += "," + std::to_string(i);
    connection->OnTextMessage(R"({"jsonrpc":"2.0","id":1,"result":[)" + numbers + "]}", nullptr);
    EXPECT_EQ(answer, "[" + numbers + "]");
}

TEST_F(JsonRpcPeerTest, SendRequestReturnsResultsAndErrors)
{
    const std::vector<std::pair<std::string, std::string>> cases{
        {R"("result":"yes","id":5.0})", "yes"},
        {R"("result":null,"id":5})", "nothing"},
        {R"("result":1,"error":{},"id":5})", "-32000 Server error "},
        {R"("error":{"code":3,"message":null,"data":[1]},"id":5})", "3  [1]"},
        {R"("error":5,"id":5})", "-32603 Missing result "},
        {R"("result":"yes","id":"5"})", "JSON-RPC request timeout"},
    };
    for (int id = 1; const auto& [answer, expected] : cases)
    {
        std::string result, response = R"({"jsonrpc":"2.0",)" + answer;
        Ask(peer, 1, &result);
        EXPECT_EQ(sent.back(), R"({"jsonrpc":"2.0","method":"ask","id":)" + std::to_string(id) + "}");
        response.replace(response.rfind('5'), 1, std::to_string(id++));
        connection->OnTextMessage(response, nullptr);
        player.Wait(1.1f);
        EXPECT_EQ(result, expected) << answer;
    }
}

TEST_F(JsonRpcPeerTest, PeerCanBeDestroyedWhileAMethodRuns)
{
    std::vector<std::string> messages;
    auto transport = std::make_unique<FakeTransport>(messages);
    engine::Ref<FakeTransport> tool = *transport;
    auto brief = std::make_unique<JsonRpcPeer>(std::move(transport));
    brief->RegisterMethod("soon", RespondLater);
    tool->OnTextMessage(
        R"([{"jsonrpc":"2.0","method":"soon","id":1},{"jsonrpc":"2.0","method":"soon","id":2}])", nullptr);
    brief = nullptr;
    player.Wait(1);
    EXPECT_TRUE(messages.empty());
}

static engine::Task AskTwice(engine::Ref<JsonRpcPeer> peer, std::string* first, std::string* second)
{
    co_await Ask(peer, 0, first);
    co_await Ask(peer, 0, second);
}

TEST_F(JsonRpcPeerTest, ClosingFailsPendingRequests)
{
    std::string result, repeated, late;
    AskTwice(peer, &result, &repeated);
    connection->OnClosed(1000, "");
    EXPECT_EQ(result, "JSON-RPC connection closed");
    EXPECT_EQ(repeated, result);
    EXPECT_TRUE(peer.Done.Done());
    Ask(peer, 0, &late);
    EXPECT_EQ(late, result);
}

} // namespace sdk
