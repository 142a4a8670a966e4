#include "sdk/debug/DebugBridge.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/debug/BridgeMethods.h"
#include "sdk/debug/rpc/WebsocketClientService.h"
#include "sdk/debug/rpc/WebsocketServerService.h"

namespace sdk
{

using engine::Format;
using engine::Task;

static constexpr auto Tag = "ServerWebsocketManager", ClientTag = "ClientWebsocketManager";

// ---------------------------------------------------------------- client: the game connects to the tool

Task ClientWebsocketManager::Initialize()
{
    const std::string address = LaunchArgsService::GetString("kivo_ws_client_ip_port").value_or("");
    const std::optional<bool> debugOption = LaunchArgsService::GetBool("kivo_debug");
    const bool isDebug = KivoSettings::Instance().DebugMode.Get();
    ServerWebsocketManager::Instance(); // created on this thread, as SendLog may be called on any
    Log::D(Format("取值结果=== {0} debug=={1} effectiveDebugMode=={2}", address,
                  debugOption ? engine::ToText(*debugOption) : "", isDebug),
           ClientTag);
    if (!isDebug)
    {
        Log::D("DebugMode disabled, skip websocket client/server bootstrap.", ClientTag);
        co_return;
    }
    const size_t colon = address.find(':');
    if (colon != std::string::npos && colon == address.rfind(':'))
        co_await ConnectToPc(address.substr(0, colon), address.substr(colon + 1));
}

Task ClientWebsocketManager::ConnectToPc(std::string host, std::string port)
{
    Log::D("[ClientWebsocketManager] 尝试连接 PC，host=" + host + ", port=" + port, ClientTag);
    WebsocketClientService& client = WebsocketClientService::Instance();
    client.logStream.Connect(
        this, [](const std::string& line) { Log::D("[WebsocketClientService] " + line, ClientTag); });
    bool isConnected = false;
    try
    {
        isConnected = co_await client.ConnectAsync("ws://" + host + ":" + port);
    }
    catch (const std::exception& error)
    {
        Log::E(std::string("[ClientWebsocketManager] connect(url) 抛异常: ") + error.what(), ClientTag);
    }
    if (!isConnected)
    {
        Log::E("[ClientWebsocketManager] WebSocket 连接失败，进入 else 分支", ClientTag);
        co_return;
    }
    Log::D("[ClientWebsocketManager] WebSocket 连接成功，开始启动 websocket 服务器", ClientTag);
    client.connectionStatusStream.Connect(this, [](bool isConnected) {
        if (!isConnected)
            ServerWebsocketManager::Instance().StopServer();
    });
    ServerWebsocketManager::Instance().StartServer();
}

// ---------------------------------------------------------------- server: tools connect to the game

static bool CheckDebugMode(const std::string& action)
{
    const bool isDebug = KivoSettings::Instance().DebugMode.Get();
    if (!isDebug)
        Log::D("DebugMode disabled, skip websocket " + action + ".", Tag);
    return isDebug;
}

ServerWebsocketManager::ServerWebsocketManager()
{
    WebsocketServerService& server = WebsocketServerService::Instance();
    RegisterBridgeMethods(server.RegisterMethods);
    server.logStream.Connect(this, [](const std::string& line) { Log::D(line, Tag); });
    server.connectedClientsStream.Connect(this, [this](const std::vector<ClientInfo>& clients) {
        if (!clients.empty())
            SendBaseInfo();
    });
    KivoAnalytics::Instance().eventRecorded.Connect(this, &ServerWebsocketManager::SendLog);
}

void ServerWebsocketManager::StartServer()
{
    if (!CheckDebugMode("server start"))
        return;
    WebsocketServerService& server = WebsocketServerService::Instance();
    server.AllowedAddresses.insert(WebsocketClientService::Instance().RemoteAddress());
    const bool isStarted = server.StartServer(0);
    Log::D("启动websocket服务器结果是:" + engine::ToText(isStarted), Tag);
    if (isStarted)
        SaveServerConfig();
}

void ServerWebsocketManager::StopServer()
{
    WebsocketServerService::Instance().Stop();
}

static Task SendServerAddress(std::string address)
{
    try
    {
        co_await WebsocketClientService::Instance().SendMethod("kivo_server_ip_port", {{"data", address}});
    }
    catch (const std::exception&) // the tool can read the address from the file instead
    {
    }
}

void ServerWebsocketManager::SaveServerConfig()
{
    const WebsocketServerService& server = WebsocketServerService::Instance();
    const std::string address = server.LocalIP() + ":" + std::to_string(server.Port());
    try
    {
        if (!engine::ThisDevice().dataFolder.empty())
            engine::Files::Write(engine::ThisDevice().dataFolder + "/kivo/config/websocket/server_config.txt",
                                 address);
    }
    catch (const std::exception& error)
    {
        Log::E(std::string("Write server config error: ") + error.what(), Tag);
    }
    if (WebsocketClientService::Instance().connectionStatusStream.Get())
        SendServerAddress(address);
}

// ---------------------------------------------------------------- broadcasts to all tools

static KivoMap CapabilityCatalog()
{
    KivoList actions;
    KivoMap availability;
    for (const char* action : {"baseInfo", "appProperty", "remoteConfig", "accountInfo", "logcat",
                               "downloadFile", "sendEventEmitter", "sendLog"})
    {
        actions.push_back(action);
        availability.Set(action, true);
    }
    const WebsocketServerService& server = WebsocketServerService::Instance();
    return {{"DebugModeEnabled", true},
            {"ServerRunning", server.isRunningStream.Get()},
            {"ClientConnectedToPc", WebsocketClientService::Instance().connectionStatusStream.Get()},
            {"ConnectedClientCount", server.connectedClientsStream.Get().size()},
            {"AvailableActions", actions},
            {"CallbackAvailability", availability}};
}

void ServerWebsocketManager::SendBaseInfo()
{
    if (!CheckDebugMode("base info send"))
        return;
    WebsocketServerService::Instance().SendToAllClients(
        "server.baseinfo", {{"sdkVersion", KivoSdk::Version},
                            {"appName", KivoSdk::AppName()},
                            {"debugMode", "true"},
                            {"websocketCapabilityCatalogVersion", "1"},
                            {"websocketCapabilityCatalog", engine::ToJson(KivoValue(CapabilityCatalog()))}});
}

void ServerWebsocketManager::SendLog(const std::string& message)
{
    if (!engine::IsOnMainThread())
        return engine::PostToMain([this, message] { SendLog(message); });
    WebsocketServerService& server = WebsocketServerService::Instance();
    if (!server.connectedClientsStream.Get().empty() && CheckDebugMode("log send"))
        server.SendToAllClients("server.getEvent", {{"content", message}});
}

} // namespace sdk
