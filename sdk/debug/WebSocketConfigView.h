#pragma once

#include "sdk/uikit/Names.h"

namespace sdk
{

// A small panel that starts and stops the game's server by hand and tells where it is. Whoever wants it adds
// its template ui/websocket_config to a node, as `WebSocketConfigViewInstaller` did.
class WebSocketConfigView : public Component
{
private:
    void OnStart() override;
    void ShowRunning(bool isRunning);
};

} // namespace sdk
