#include "sdk/debug/rpc/WebSocket.h"

#include "WaitFor.h"
#include "kit/Player.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>
#include <unistd.h>

namespace sdk
{

struct WebSocketTest : testing::Test
{
    engine::Player player;
    std::vector<std::unique_ptr<WebSocketTransport>> accepted;
    std::vector<std::string> received;
    bool keepsTokens = false;
    std::vector<std::shared_ptr<void>> tokens; // of the received messages
    std::unique_ptr<WebSocketServer> server = std::make_unique<WebSocketServer>(
        0, "/", std::set<std::string>{}, [this](std::unique_ptr<WebSocketTransport> client) {
            client->OnTextMessage.Connect(engine::Ref(*client),
                                          [this](const std::string& text, std::shared_ptr<void> token) {
                                              received.push_back(text);
                                              if (keepsTokens)
                                                  tokens.push_back(token);
                                          });
            client->OnClosed.Connect(engine::Ref(*client), [this](int code, const std::string&) {
                received.push_back("closed " + std::to_string(code));
            });
            accepted.push_back(std::move(client));
        });
    std::string url = "ws://127.0.0.1:" + std::to_string(server->Port());

    std::unique_ptr<WebSocketTransport> Connect(const std::map<std::string, std::string>& headers = {})
    {
        auto tool = std::make_unique<WebSocketTransport>(url, headers);
        bool isOpen = false, isOver = false;
        tool->OnOpen.Connect(engine::Ref(*tool), [&] { isOpen = true; });
        tool->OnClosed.Connect(engine::Ref(*tool), [&] { isOver = true; });
        EXPECT_TRUE(WaitFor([&] { return isOpen || isOver; }));
        tool->OnOpen.RemoveAllListeners(), tool->OnClosed.RemoveAllListeners();
        return isOpen ? std::move(tool) : nullptr;
    }

    // Opens a plain TCP connection and sends any text, valid or not.
    const std::string Upgrade =
        "Upgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n";
    int SendRaw(const std::string& text)
    {
        const int client = socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in address{.sin_family = AF_INET,
                                  .sin_port = htons(uint16_t(server->Port())),
                                  .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        EXPECT_GE(send(client, text.data(), text.size(), MSG_NOSIGNAL), 0);
        return client;
    }
};

TEST_F(WebSocketTest, SendsTextsBothWaysAndCloses)
{
    auto tool = Connect();
    ASSERT_TRUE(tool);
    std::string answer;
    tool->OnTextMessage.Connect(engine::Ref(*tool), [&](const std::string& text, auto) { answer = text; });
    tool->SendText("hello");
    ASSERT_TRUE(WaitFor([&] { return received == std::vector<std::string>{"hello"}; }));
    accepted[0]->SendText(std::string(60'000, 'x'));
    ASSERT_TRUE(WaitFor([&] { return answer.size() == 60'000; }));
    tool->SendText("bye");
    tool->Close(1000, "done");
    ASSERT_TRUE(WaitFor([&] { return received.size() == 3; }));
    EXPECT_EQ(received.back(), "closed 1000");
}

TEST_F(WebSocketTest, ClosingStopsAConnectionAttempt)
{
    for (int i = 0; i < 3 * WebSocketServer::MaxClients; ++i)
        WebSocketTransport{url};
    EXPECT_TRUE(Connect()) << "the server has no free slot";
}

TEST_F(WebSocketTest, DisconnectedClientsFreeTheirSlots)
{
    constexpr size_t Tools = 3 * WebSocketServer::MaxClients;
    for (size_t i = 0; i < Tools; ++i)
        ASSERT_TRUE(Connect()) << i;
    WaitFor([&] { return received.size() == Tools; });
    EXPECT_EQ(received.size(), Tools);
}

TEST_F(WebSocketTest, RejectsWebPagesAndTooManyClients)
{
    EXPECT_FALSE(Connect({{"Origin", "https://example.com"}}));
    std::vector<std::unique_ptr<WebSocketTransport>> tools;
    for (int i = 0; i < WebSocketServer::MaxClients; ++i)
        ASSERT_TRUE(tools.emplace_back(Connect()));
    EXPECT_FALSE(Connect());
    tools.clear();
    WaitFor([&] { return received.size() == WebSocketServer::MaxClients; });
    EXPECT_TRUE(Connect());
}

TEST_F(WebSocketTest, AcceptsThisMachineAndAllowedAddresses)
{
    const std::set<std::string> allowed{"192.168.0.7"};
    for (const auto& [from, isAllowed] : {std::pair("127.0.0.1", true),
                                          {"192.168.0.3", true},
                                          {"192.168.0.7", true},
                                          {"192.168.0.8", false},
                                          {"12.7.0.1", false}})
        EXPECT_EQ(WebSocketServer::IsAllowed(from, "192.168.0.3", allowed), isAllowed) << from;
    ifaddrs* all = nullptr;
    ASSERT_EQ(getifaddrs(&all), 0);
    for (const ifaddrs* one = all; one; one = one->ifa_next)
    {
        if (!one->ifa_addr || one->ifa_addr->sa_family != AF_INET || one->ifa_flags & IFF_LOOPBACK)
            continue;
        const std::string address = inet_ntoa(reinterpret_cast<sockaddr_in*>(one->ifa_addr)->sin_addr);
        url = "ws://" + address + ":" + std::to_string(server->Port());
        EXPECT_TRUE(Connect()) << "from this machine to its own address " << address;
    }
    freeifaddrs(all);
}

TEST_F(WebSocketTest, DisconnectsAfterATooLargeMessage)
{
    auto tool = Connect();
    tool->SendText(std::string(WebSocketTransport::MaxMessageBytes + 1, 'x'));
    ASSERT_TRUE(WaitFor([&] { return !received.empty(); }));
    EXPECT_TRUE(received[0].starts_with("closed")) << received[0].size();
}

TEST_F(WebSocketTest, LimitsMessagesPerFrame)
{
    auto tool = Connect();
    for (int i = 0; i < 1'000; ++i)
        tool->SendText("message " + std::to_string(i));
    size_t most = 0;
    ASSERT_TRUE(WaitFor([&, before = size_t(0)]() mutable {
        most = std::max(most, received.size() - before);
        before = received.size();
        return before == 1'000;
    }));
    EXPECT_LE(most, 64u);
    EXPECT_EQ(received.back(), "message 999");
}

TEST_F(WebSocketTest, ReadsNoFurtherWhileManyMessagesAreUnhandled)
{
    keepsTokens = true;
    auto tool = Connect();
    for (const auto& [size, most] : {std::pair(10, 64u), {20'000, 4u}})
    {
        received.clear();
        for (int i = 0; i < 100; ++i)
            tool->SendText(std::string(size_t(size), 'x'));
        ASSERT_TRUE(WaitFor([&] { return received.size() == most; }));
        WaitFor([frames = 0]() mutable { return ++frames > 50; });
        EXPECT_EQ(received.size(), most);
        tokens.pop_back();
        EXPECT_TRUE(WaitFor([&] { return received.size() == most + 1; }));
        EXPECT_TRUE(WaitFor([&] {
            tokens.clear();
            return received.size() == 100;
        }));
    }
}

// A client that never reads must not make the send queue grow without limit.
TEST_F(WebSocketTest, DisconnectsClientsThatStopReading)
{
    const int client = SendRaw("GET / HTTP/1.1\r\nHost: a\r\n" + Upgrade);
    ASSERT_TRUE(WaitFor([&] { return !accepted.empty(); }));
    const std::string text(60'000, 'x');
    for (size_t sent = 0; sent < 3 * WebSocketTransport::MaxUnsentBytes; sent += text.size())
        accepted[0]->SendText(text);
    EXPECT_TRUE(WaitFor([&] { return !received.empty(); }));
    EXPECT_EQ(received.back(), "closed 1006");
    close(client);
}

// Sends invalid handshakes and broken frames: the server must keep working.
TEST_F(WebSocketTest, SurvivesInvalidHandshakesAndFrames)
{
    const std::string hello = "GET / HTTP/1.1\r\nHost: a\r\n" + Upgrade;
    for (const std::string& text : {std::string(), std::string("\0\1\2", 3), std::string(100'000, 'a'),
                                    hello + "\x81", hello + "\x81\xff\x7f\xff\xff\xff\xff\xff\xff\xff",
                                    hello + "\xf3\x80"
                                            "aaaa",
                                    hello + std::string("\x81\x82\0\0\0\0\xff\xff", 8)})
    {
        const int client = SendRaw(text);
        WaitFor([i = 0]() mutable { return ++i > 20; });
        close(client);
    }
    auto tool = Connect();
    ASSERT_TRUE(tool);
    received.clear();
    tool->SendText("still there?");
    EXPECT_TRUE(WaitFor([&] { return received == std::vector<std::string>{"still there?"}; }));
}

TEST_F(WebSocketTest, PortIsFreeAfterDestruction)
{
    auto tool = Connect();
    const int port = server->Port();
    EXPECT_THROW(WebSocketServer(port, "/", {}, {}), std::exception);
    accepted.clear();
    server = nullptr;
    EXPECT_NO_THROW(WebSocketServer(port, "/", {}, {}));
    EXPECT_THROW(WebSocketTransport("http://localhost"), std::invalid_argument);
}

} // namespace sdk
