#pragma once

#include "WaitFor.h"
#include "sdk/debug/rpc/WebSocket.h"

namespace sdk
{

// A fake desktop tool: accepts the game's connection, connects to the server that the game then starts,
// sends requests and records what the game sends.
class DesktopTool
{
public:
    explicit DesktopTool(int port = 0)
        : _server(port, "/", {}, [this](std::unique_ptr<WebSocketTransport> game) {
              _client = std::make_unique<JsonRpcPeer>(std::move(game));
              _client->RegisterMethod("kivo_server_ip_port", [this](const KivoMap& parameters) {
                  gameAddress = parameters["data"].ToText();
                  return KivoValue();
              });
          })
    {
    }

    // The value for the game's option --kivo_ws_client_ip_port.
    std::string Address() const { return "127.0.0.1:" + std::to_string(_server.Port()); }
    std::string gameAddress; // address of the game's server, once received
    bool HasGame() const { return _client && _client->Done.Running(); }
    void Disconnect() { _client = nullptr; }

    // Connects to the game's server.
    void Connect(const std::string& address)
    {
        game = std::make_unique<JsonRpcPeer>(std::make_unique<WebSocketTransport>("ws://" + address));
        game->RegisterMethod("server.baseinfo", [this](const KivoMap& parameters) {
            infos.push_back(parameters);
            return KivoValue();
        });
        game->RegisterMethod("server.getEvent", [this](const KivoMap& parameters) {
            events += parameters["content"].ToText() + "\n";
            return KivoValue();
        });
        WaitFor([this, before = infos.size()] { return infos.size() > before || !game->Done.Running(); });
    }
    std::unique_ptr<JsonRpcPeer> game;
    std::vector<KivoMap> infos; // each "server.baseinfo" received
    std::string events;         // log lines received

    // Sends a request. Returns the result, or an error as text: "-32601 Method not found".
    KivoValue Ask(const std::string& method, const KivoMap& parameters = {})
    {
        const engine::Future<KivoValue> answer = Answer(*game, method, parameters);
        WaitFor([&] { return !answer.Running(); });
        return answer.Result().value_or("no answer");
    }

private:
    static engine::Future<KivoValue> Answer(engine::Ref<JsonRpcPeer> game, std::string method,
                                            KivoMap parameters)
    {
        try
        {
            co_return co_await game->SendRequest(method, parameters);
        }
        catch (const JsonRpcException& error)
        {
            co_return std::to_string(error.Code) + " " + error.what();
        }
    }

    std::unique_ptr<JsonRpcPeer> _client; // the connection opened by the game
    WebSocketServer _server;
};

} // namespace sdk
