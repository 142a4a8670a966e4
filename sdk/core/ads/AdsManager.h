#pragma once

#include "engine/core/Service.h"
#include "sdk/core/start/IKivoSdkProtocol.h"

namespace sdk
{

// Shows advertisements, where the app has any.
class AdsManager : public engine::Service
{
public:
    static AdsManager& Instance() { return engine::The<AdsManager>(); }

    void Prepare();
    bool IsInitialized() const { return false; } // nothing here can show one
};

} // namespace sdk
