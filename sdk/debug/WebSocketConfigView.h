#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// A small panel that shows the address of the game's WebSocket server, and starts and stops it by hand. To
// use it, add the template ui/websocket_config to a node.
class WebSocketConfigView : public Component
{
private:
    void OnStart() override;
    void ShowRunning(bool isRunning);
};

} // namespace sdk
