#pragma once

#include "sdk/debug/KivoDebugger.h"

namespace sdk
{

// The SDK's own pages of the developers' panel: Info, Account, Ads, Remote. They always tell what holds now.
// It is `DebugViewAdapter` and `DebuggerProxy`, too.
class KivoDebugView : public IDebuggerViewAdapter
{
public:
    KivoDebugView();
    void ShowMonitor() override;
    void CloseMonitor() override;
};

} // namespace sdk
