#pragma once

#include "sdk/debug/KivoDebugger.h"

namespace sdk
{

// The SDK's own pages of the developers' panel: Info, Account, Ads, Remote. Each is made anew when its tab
// opens, and when what it shows changes. It is `DebugViewAdapter` and `DebuggerProxy`, too.
class KivoDebugView : public IDebuggerViewAdapter
{
public:
    KivoDebugView();
    void ShowMonitor() override;
    void CloseMonitor() override;
};

} // namespace sdk
