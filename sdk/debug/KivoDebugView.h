#pragma once

#include "sdk/debug/KivoDebugger.h"

namespace sdk
{

// The SDK's tabs of the debug panel: Info, Account, Ads and Remote. The open tab refreshes when the account
// or the remote configuration changes.
class KivoDebugView : public IDebuggerViewAdapter
{
public:
    KivoDebugView();
    void ShowMonitor() override;
    void CloseMonitor() override;
};

} // namespace sdk
