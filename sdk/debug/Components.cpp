#include "sdk/debug/Components.h"

#include "engine/templates/Template.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/debug/DebugBridge.h"
#include "sdk/debug/WebSocketConfigView.h"
#include "sdk/debug/monitor/AdStatusMonitorView.h"
#include "sdk/debug/panel/DebuggerViewRoot.h"

void sdk::RegisterDebugTools()
{
    engine::Register<AdStatusMonitorView, DebuggerViewRoot, OptionRows, VDialog, WebSocketConfigView>();
    KivoSdk::InitWebsocket = [] { return ClientWebsocketManager::Instance().Initialize(); };
}
