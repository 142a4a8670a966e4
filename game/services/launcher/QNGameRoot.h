#pragma once

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoPackage.h"
#include "sdk/debug/DebugBridge.h"

namespace game
{

// The game's own step of the SDK's startup: connects to the debug tool on a PC, if there is one.
class QNGameRoot : public sdk::KivoRoot
{
public:
    QNGameRoot() { sdk::Log::I("[QNGame] ---- KivoSDK  Init  Completed ---"); }

private:
    engine::Task InitializeAsync() override { return sdk::ClientWebsocketManager::Instance().Initialize(); }
};

} // namespace game
