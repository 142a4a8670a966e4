#include "sdk/debug/DebugBridge.h"

#include "DesktopTool.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/debug/Components.h"
#include "sdk/debug/rpc/WebsocketClientService.h"
#include "sdk/debug/rpc/WebsocketServerService.h"
#include "tests/sdk/core/SdkPlayer.h"
#include <gtest/gtest.h>
#include <thread>

namespace sdk
{

using engine::Format;

struct DebugBridgeTest : testing::Test
{
    SdkPlayer player;
    DesktopTool tool;

    void Start(const std::string& address, bool isDebug = true)
    {
        KivoSettings::Instance().DebugMode.Set(isDebug);
        LaunchArgsService::Bundle() = {{"kivo_ws_client_ip_port", address}};
        ClientWebsocketManager::Instance().Initialize();
    }
    ~DebugBridgeTest() { LaunchArgsService::Bundle().clear(); }
};

TEST_F(DebugBridgeTest, SendsInfoAndEventsToAllTools)
{
    Start(tool.Address());
    ASSERT_TRUE(WaitFor([&] { return !tool.gameAddress.empty(); }));
    tool.Connect(tool.gameAddress);
    DesktopTool second;
    second.Connect(tool.gameAddress);
    ASSERT_TRUE(WaitFor([&] { return tool.infos.size() == 2; }));
    const std::string catalog = tool.infos[1]["websocketCapabilityCatalog"].ToText();
    EXPECT_NE(catalog.find("\"ConnectedClientCount\":2"), catalog.npos) << catalog;

    KivoAnalytics::Instance().Initialize();
    ConsentManager::Instance().RefreshConsents();
    KivoAnalytics::Instance().LogEvent("level_end", {{"level", 3}});
    EXPECT_TRUE(WaitFor([&] { return !tool.events.empty() && tool.events == second.events; }));
    EXPECT_NE(tool.events.find(R"(> level_end {"level":3})"), std::string::npos) << tool.events;
    std::thread([] { ServerWebsocketManager::Instance().SendLog("from a thread"); }).join();
    EXPECT_TRUE(WaitFor([&] { return tool.events.find("from a thread") != std::string::npos; }));

    auto answers = WebsocketServerService::Instance().SendToAllClients("unknown", {});
    EXPECT_TRUE(WaitFor([&] { return answers.Done(); }));
    EXPECT_EQ(answers.Result()->at(1)["error"], "Method not found");
    EXPECT_NE(answers.Result()->at(0)["clientId"], answers.Result()->at(1)["clientId"]);
    auto answer = WebsocketClientService::Instance().SendMethod("kivo_server_ip_port", {});
    EXPECT_TRUE(WaitFor([&] { return answer.Done(); }));
    EXPECT_EQ(answer.Result().value(), (KivoMap{{"status", "success"}}));
}

TEST_F(DebugBridgeTest, StartOfTheSdkConnectsToTheTool)
{
    RegisterDebugTools();
    LaunchArgsService::Bundle() = {{"kivo_debug", "true"}, {"kivo_ws_client_ip_port", tool.Address()}};
    KivoSdk::Initialize({});
    EXPECT_TRUE(WaitFor([&] { return tool.HasGame(); }));
}

TEST_F(DebugBridgeTest, DoesNothingWithoutDebugModeOrAddress)
{
    Start(tool.Address(), false);
    ServerWebsocketManager::Instance().StartServer();
    for (const char* address : {"", "::1", "1:2:3"})
        Start(address);
    WaitFor([i = 0]() mutable { return ++i > 50; });
    EXPECT_FALSE(tool.HasGame());
    EXPECT_FALSE(WebsocketServerService::Instance().isRunningStream.Get());
}

TEST_F(DebugBridgeTest, FailedConnectionsAreLogged)
{
    const std::string address = tool.Address();
    for (const std::string& unreachable :
         {std::string("127.0.0.1:1"), std::string("127.0.0.1:many"), std::string(":")})
    {
        Start(unreachable);
        EXPECT_TRUE(WaitFor([&, errors = 0]() mutable {
            return (errors += int(player.Errors().size())) > 0;
        })) << unreachable;
    }
    EXPECT_FALSE(WebsocketServerService::Instance().isRunningStream.Get());
    Start(address);
    EXPECT_TRUE(WaitFor([&] { return tool.HasGame(); }));
}

TEST_F(DebugBridgeTest, ServerTakesTheNextFreePort)
{
    WebsocketServerService& server = WebsocketServerService::Instance();
    const int taken = *engine::ParseNumber<int>(tool.Address().substr(sizeof "127.0.0.1"));
    EXPECT_FALSE(server.StartServer({}, taken, 1));
    EXPECT_FALSE(server.StartServer(70'000)) << "no port has this number";
    ASSERT_TRUE(server.StartServer({}, taken, 50));
    EXPECT_FALSE(server.StartServer(0)) << "it runs already";
    JsonRpcPeer client(
        std::make_unique<WebSocketTransport>(Format("ws://{0}:{1}", server.LocalIP(), server.Port())));
    EXPECT_TRUE(WaitFor([&] { return server.connectedClientsStream.Get().size() == 1; }));
    server.Stop();
    EXPECT_TRUE(server.connectedClientsStream.Get().empty());
    EXPECT_TRUE(WaitFor([&] { return !client.Done.Running(); }));
}

// An app greets each tool, and says good-bye to the others.
TEST_F(DebugBridgeTest, ClientEventsFollowTheListOfClients)
{
    WebsocketServerService& server = WebsocketServerService::Instance();
    std::string events;
    auto log = [&](const std::string& name) {
        return
            [&, name] { events += name + engine::ToText(server.connectedClientsStream.Get().size()) + " "; };
    };
    server.OnClientConnected.Connect(&server, log("+"));
    server.OnClientDisconnected.Connect(&server, log("-"));
    ASSERT_TRUE(server.StartServer(0));
    const std::string url = Format("ws://127.0.0.1:{0}", server.Port());
    auto first = std::make_unique<JsonRpcPeer>(std::make_unique<WebSocketTransport>(url));
    ASSERT_TRUE(WaitFor([&] { return events == "+1 "; }));
    JsonRpcPeer second(std::make_unique<WebSocketTransport>(url));
    ASSERT_TRUE(WaitFor([&] { return events == "+1 +2 "; }));
    first = nullptr;
    ASSERT_TRUE(WaitFor([&] { return events == "+1 +2 -1 "; })) << events;
    server.Stop();
    EXPECT_EQ(events, "+1 +2 -1 -0 ");
}

TEST_F(DebugBridgeTest, ServerMayBeStoppedWhenAToolConnects)
{
    WebsocketServerService& server = WebsocketServerService::Instance();
    server.OnClientConnected.Connect(&server, &WebsocketServerService::Stop);
    ASSERT_TRUE(server.StartServer(0));
    JsonRpcPeer client(std::make_unique<WebSocketTransport>(Format("ws://127.0.0.1:{0}", server.Port())));
    EXPECT_TRUE(WaitFor([&] { return !client.Done.Running(); }));
    EXPECT_TRUE(server.connectedClientsStream.Get().empty());
}

TEST_F(DebugBridgeTest, OneOfSeveralConnectionsStays)
{
    WebsocketClientService& client = WebsocketClientService::Instance();
    std::vector<engine::Future<bool>> attempts;
    for (const std::string& address : {tool.Address(), tool.Address(), std::string("127.0.0.1:1")})
        attempts.push_back(client.ConnectAsync("ws://" + address));
    for (const auto& attempt : attempts)
        WaitFor([&] { return !attempt.Running(); });
    WaitFor([frames = 0]() mutable { return ++frames > 50; });
    EXPECT_TRUE(client.connectionStatusStream.Get());
    EXPECT_TRUE(tool.HasGame());
}

} // namespace sdk
