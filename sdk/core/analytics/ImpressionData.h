/*
 * A plain record passed to KivoAnalytics::TrackAdRevenue, which copies it into queued actions, so
 * its fields may be read long after that call returns.
 */
#pragma once

#include "sdk/core/values/KivoValue.h"
#include <optional>

namespace sdk
{

// A paid ad impression.
struct ImpressionData
{
    std::string Platform = "MAX", Id, UnitId, Placement, UnitFormat, GroupId, GroupName, GroupType;
    std::string Currency, Country, AppVersion;
    int GroupPriority = 0;
    double PublisherRevenue = 0;
    std::string ReviewCreativeId, NetworkName, NetworkPlacementId, Precision, SaUnitId, ProfileId;
    std::optional<long long> AdTraceId;
};

} // namespace sdk
