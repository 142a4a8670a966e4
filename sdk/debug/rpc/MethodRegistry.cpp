#include "sdk/debug/rpc/MethodRegistry.h"

namespace sdk
{

MethodRegistry::MethodRegistry(std::string side, engine::Signal<const std::string&>& log)
    : _side(std::move(side)), _log(log)
{
}

JsonRpcPeer::Method MethodRegistry::WithLogging(const std::string& name, JsonRpcPeer::Method callback) const
{
    return [this, name, callback = std::move(callback)](const KivoMap& parameters) {
        try
        {
            JsonRpcPeer::Result result = callback(parameters);
            _log(_side + " method handled: " + name);
            return result;
        }
        catch (const std::exception& error)
        {
            _log(_side + " method failed: " + name + " - " + error.what());
            throw;
        }
    };
}

void MethodRegistry::RegisterCallback(const std::string& methodName, JsonRpcPeer::Method callback)
{
    if (methodName.empty() || !callback)
        throw std::invalid_argument("methodName required");
    std::erase_if(_peers, [](const auto& peer) { return !peer; });
    JsonRpcPeer::Method method = _handlers[methodName] = WithLogging(methodName, std::move(callback));
    for (const auto& peer : _peers)
        peer->RegisterMethod(methodName, method);
    if (_peers.empty())
        _log("Queued client method: " + methodName);
}

void MethodRegistry::AttachPeer(JsonRpcPeer& peer)
{
    _peers.push_back(peer);
    for (const auto& [name, method] : _handlers)
        peer.RegisterMethod(name, method);
}

} // namespace sdk
