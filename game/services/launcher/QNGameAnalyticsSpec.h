/*
 * Declares the delegate that supplies the game's own transmitters for analytics events.
 */
#pragma once

#include "sdk/core/start/IKivoSdkProtocol.h"

namespace game
{

class QNGameAnalyticsSpec : public sdk::IAnalyticsDelegate
{
public:
    std::vector<std::shared_ptr<sdk::AnalyticsTransmitter>> CustomTransmitters() override;
};

} // namespace game
