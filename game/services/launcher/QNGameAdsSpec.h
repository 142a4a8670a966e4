/*
 * Declares the delegate that builds the ads SDK for the game.
 */
#pragma once

#include "sdk/core/start/IKivoSdkProtocol.h"

namespace game
{

class QNGameAdsSpec : public sdk::IAdsSpecDelegate
{
public:
    std::shared_ptr<sdk::KivoAdsSdk> BuildAdsSdk() override;
};

} // namespace game
