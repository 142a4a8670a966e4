#pragma once

#include "sdk/core/IKivoSdkProtocol.h"

namespace game
{

class QNGameAdsSpec : public sdk::IAdsSpecDelegate
{
public:
    bool BuildAdsSdk() override;
};

} // namespace game
