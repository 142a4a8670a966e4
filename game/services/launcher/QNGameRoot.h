#pragma once

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoPackage.h"
#include "sdk/debug/DebugBridge.h"

namespace game
{

// What the game adds to the SDK's start.
class QNGameRoot : public sdk::KivoRoot
{
public:
    QNGameRoot() { sdk::Log::I("[QNGame] ---- KivoSDK  Init  Completed ---"); }

private:
    engine::Task InitializeAsync() override { return sdk::ClientWebsocketManager::Instance().Initialize(); }
};

} // namespace game
