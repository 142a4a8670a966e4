#include "game/services/launcher/QNGameAnalyticsSpec.h"

#include "sdk/core/analytics/KivoAttribution.h"
#include "sdk/core/start/KivoSdk.h"

namespace game
{

// The events that are sent for attribution: each level up to 10, then every 5th up to 50, then every 10th.
static sdk::EventTransmitStrategy AttributionEvents()
{
    sdk::EventTransmitStrategy strategy;
    for (int level = 1; level <= 100; level += level < 10 ? 1 : level < 50 ? 5 : 10)
        strategy.ExplicitEvents["level_end_success_" + std::to_string(level)];
    return strategy;
}

std::vector<std::shared_ptr<sdk::AnalyticsTransmitter>> QNGameAnalyticsSpec::CustomTransmitters()
{
    const sdk::AppSpec& app = sdk::KivoSdk::Spec();
    return {std::make_shared<sdk::KivoAttribution>(
        sdk::AttributionConfig{app.AttributionDevKey, app.AttributionAppId, AttributionEvents()})};
}

} // namespace game
