#include "sdk/debug/WebSocketConfigView.h"

#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/debug/DebugBridge.h"
#include "sdk/debug/rpc/WebsocketServerService.h"

namespace sdk
{

void WebSocketConfigView::OnStart()
{
    WebsocketServerService& server = WebsocketServerService::Instance();
    server.isRunningStream.Connect(this, &WebSocketConfigView::ShowRunning);
    server.connectedClientsStream.Connect(this, [this](const std::vector<ClientInfo>& clients) {
        Child("txt_clients")->text = engine::Format("Connected clients: {0}", clients.size());
    });
    AddButtonListener(Child("btn_action"), this, [&server] {
        Log::I("start server click");
        if (server.isRunningStream.Get())
            ServerWebsocketManager::Instance().StopServer();
        else
            ServerWebsocketManager::Instance().StartServer();
    });
    AddButtonListener(Child("btn_send_log"), this, [] {
        ServerWebsocketManager::Instance().SendLog(R"(20260501T183000 [EVENT] <---K---> sample {"level":1})");
    });
    AddButtonListener(Child("btn_send_property"), this,
                      [] { ServerWebsocketManager::Instance().SendBaseInfo(); });
}

void WebSocketConfigView::ShowRunning(bool isRunning)
{
    const WebsocketServerService& server = WebsocketServerService::Instance();
    Child("txt_status")->text = isRunning ? "Server running" : "Server stopped";
    Child("txt_ip")->text = "IP: " + (isRunning ? server.LocalIP() : "-");
    Child("txt_port")->text = "Port: " + (isRunning ? engine::ToText(server.Port()) : "-");
    Child("btn_action")->text = isRunning ? "Stop Server" : "Start Server";
}

} // namespace sdk
