#pragma once

#include "sdk/core/start/IKivoSdkProtocol.h"

namespace game
{

class QNGameAdsSpec : public sdk::IAdsSpecDelegate
{
public:
    bool BuildAdsSdk() override;
};

} // namespace game
