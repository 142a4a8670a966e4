#pragma once

#include "engine/tree/Service.h"

namespace sdk
{

// Adds the SDK's tabs to the debug panel: Info, Account, Ads and Remote. The open tab refreshes when the
// account or the remote configuration changes. DebugOptionsController creates it.
class KivoDebugView : public engine::Service
{
public:
    KivoDebugView();
};

} // namespace sdk
