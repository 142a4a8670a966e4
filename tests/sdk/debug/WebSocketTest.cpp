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
    std::vector<std::unique_ptr<WebSocketTransport>> guests;
    std::vector<std::string> heard;
    std::unique_ptr<WebSocketServer> server = std::make_unique<WebSocketServer>(
        0, "/", std::set<std::string>{}, [this](std::unique_ptr<WebSocketTransport> guest) {
            guest->OnTextMessage.Connect(engine::Ref(*guest),
                                         [this](const std::string& text) { heard.push_back(text); });
            guest->OnClosed.Connect(engine::Ref(*guest), [this](int code, const std::string&) {
                heard.push_back("closed " + std::to_string(code));
            });
            guests.push_back(std::move(guest));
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
    int Call(const std::string& text)
    {
        const int stranger = socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in place{.sin_family = AF_INET,
                                .sin_port = htons(uint16_t(server->Port())),
                                .sin_addr = {htonl(INADDR_LOOPBACK)},
                                .sin_zero = {}};
        EXPECT_EQ(connect(stranger, reinterpret_cast<const sockaddr*>(&place), sizeof place), 0);
        EXPECT_GE(send(stranger, text.data(), text.size(), MSG_NOSIGNAL), 0);
        return stranger;
    }
};

TEST_F(WebSocketTest, CarriesTextsBothWaysAndSaysGoodbye)
{
    auto tool = Connect();
    ASSERT_TRUE(tool);
    std::string answer;
    tool->OnTextMessage.Connect(engine::Ref(*tool), [&](const std::string& text) { answer = text; });
    tool->SendText("hello");
    ASSERT_TRUE(WaitFor([&] { return heard == std::vector<std::string>{"hello"}; }));
    guests[0]->SendText(std::string(60'000, 'x'));
    ASSERT_TRUE(WaitFor([&] { return answer.size() == 60'000; }));
    tool->SendText("bye");
    tool->Close(1000, "done");
    ASSERT_TRUE(WaitFor([&] { return heard.size() == 3; }));
    EXPECT_EQ(heard.back(), "closed 1000");
}

TEST_F(WebSocketTest, ToolsThatEndTakeNothingWithThem)
{
    constexpr size_t Tools = 3 * WebSocketServer::MaxClients;
    for (size_t i = 0; i < Tools; ++i)
        ASSERT_TRUE(Connect()) << i;
    WaitFor([&] { return heard.size() == Tools; });
    EXPECT_EQ(heard.size(), Tools);
}

TEST_F(WebSocketTest, RefusesWebPagesAndMoreToolsThanItCanServe)
{
    EXPECT_FALSE(Connect({{"Origin", "https://example.com"}}));
    std::vector<std::unique_ptr<WebSocketTransport>> tools;
    for (int i = 0; i < WebSocketServer::MaxClients; ++i)
        ASSERT_TRUE(tools.emplace_back(Connect()));
    EXPECT_FALSE(Connect());
    tools.clear();
    WaitFor([&] { return heard.size() == WebSocketServer::MaxClients; });
    EXPECT_TRUE(Connect());
}

// Connects over this machine's network addresses, which the server must treat like other machines.
TEST_F(WebSocketTest, RefusesStrangersUnlessTheyAreWelcome)
{
    ifaddrs* all = nullptr;
    ASSERT_EQ(getifaddrs(&all), 0);
    for (const ifaddrs* one = all; one; one = one->ifa_next)
    {
        if (!one->ifa_addr || one->ifa_addr->sa_family != AF_INET || one->ifa_flags & IFF_LOOPBACK)
            continue;
        const std::string address = inet_ntoa(reinterpret_cast<sockaddr_in*>(one->ifa_addr)->sin_addr);
        url = "ws://" + address + ":" + std::to_string(server->Port());
        EXPECT_FALSE(Connect()) << address;
        WebSocketServer open(0, "/", {address}, [this](auto guest) { guests.push_back(std::move(guest)); });
        url = "ws://" + address + ":" + std::to_string(open.Port());
        EXPECT_TRUE(Connect()) << address;
    }
    freeifaddrs(all);
}

TEST_F(WebSocketTest, CutsOffWhoeverSaysTooMuchAtOnce)
{
    auto tool = Connect();
    tool->SendText(std::string(WebSocketTransport::MaxMessageBytes + 1, 'x'));
    ASSERT_TRUE(WaitFor([&] { return !heard.empty(); }));
    EXPECT_TRUE(heard[0].starts_with("closed")) << heard[0].size();
}

TEST_F(WebSocketTest, AFrameTakesOnlySoManyMessages)
{
    auto tool = Connect();
    for (int i = 0; i < 10'000; ++i)
        tool->SendText("message " + std::to_string(i));
    size_t most = 0;
    ASSERT_TRUE(WaitFor([&, before = size_t(0)]() mutable {
        most = std::max(most, heard.size() - before);
        before = heard.size();
        return before == 10'000;
    }));
    EXPECT_LE(most, 128u);
    EXPECT_EQ(heard.back(), "message 9999");
}

// A client that never reads must not make the send queue grow without limit.
TEST_F(WebSocketTest, CutsOffWhoeverStopsReading)
{
    const int stranger = Call("GET / HTTP/1.1\r\nHost: a\r\n" + Upgrade);
    ASSERT_TRUE(WaitFor([&] { return !guests.empty(); }));
    const std::string text(60'000, 'x');
    for (size_t sent = 0; sent < 3 * WebSocketTransport::MaxUnsentBytes; sent += text.size())
        guests[0]->SendText(text);
    EXPECT_TRUE(WaitFor([&] { return !heard.empty(); }));
    EXPECT_EQ(heard.back(), "closed 1006");
    close(stranger);
}

// Sends invalid handshakes and broken frames: the server must keep working.
TEST_F(WebSocketTest, OutlivesWhateverComes)
{
    const std::string hello = "GET / HTTP/1.1\r\nHost: a\r\n" + Upgrade;
    for (const std::string& text : {std::string(), std::string("\0\1\2", 3), std::string(100'000, 'a'),
                                    hello + "\x81", hello + "\x81\xff\x7f\xff\xff\xff\xff\xff\xff\xff",
                                    hello + "\xf3\x80"
                                            "aaaa",
                                    hello + std::string("\x81\x82\0\0\0\0\xff\xff", 8)})
    {
        const int stranger = Call(text);
        WaitFor([i = 0]() mutable { return ++i > 20; });
        close(stranger);
    }
    auto tool = Connect();
    ASSERT_TRUE(tool);
    heard.clear();
    tool->SendText("still there?");
    EXPECT_TRUE(WaitFor([&] { return heard == std::vector<std::string>{"still there?"}; }));
}

TEST_F(WebSocketTest, ANewServerCanTakeTheSamePort)
{
    auto tool = Connect();
    const int port = server->Port();
    EXPECT_THROW(WebSocketServer(port, "/", {}, {}), std::exception);
    guests.clear();
    server = nullptr;
    EXPECT_NO_THROW(WebSocketServer(port, "/", {}, {}));
    EXPECT_THROW(WebSocketTransport("http://localhost"), std::invalid_argument);
}

} // namespace sdk
