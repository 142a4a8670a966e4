#pragma once

#include "game/services/launcher/QNGameAdsSpec.h"
#include "game/services/launcher/QNGameAnalyticsSpec.h"
#include "game/services/launcher/QNGameAttribute.h"

namespace game
{

// The game's side of the SDK.
class QNGameProtocol : public sdk::IKivoSdkProtocol
{
public:
    QNGameAttribute* GameAttributeDelegate() override { return &_attribute; }
    QNGameAdsSpec* AdsSpecDelegate() override { return &_ads; }
    QNGameAnalyticsSpec* AnalyticsDelegate() override { return &_analytics; }

private:
    QNGameAttribute _attribute;
    QNGameAdsSpec _ads;
    QNGameAnalyticsSpec _analytics;
};

} // namespace game
