/*
 * Bundles the game's three SDK delegates in one object. They are stored by value and the getters
 * return their addresses, so those pointers are valid only while this object lives.
 */
#pragma once

#include "game/services/launcher/QNGameAdsSpec.h"
#include "game/services/launcher/QNGameAnalyticsSpec.h"
#include "game/services/launcher/QNGameAttribute.h"

namespace game
{

// The delegates through which the SDK asks the game.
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
