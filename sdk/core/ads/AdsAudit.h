#pragma once

#include "sdk/core/ads/Ads.h"

// Measures how soon ads are available in this run, and for how long. The next run reports it, as this one may
// end at any time.
namespace sdk::AdsAudit
{

void ReportLastRun(); // call it before the others: it deletes the figures
void SetInitToAvailable(long long milliseconds);
void Observe(Ads& ads);

} // namespace sdk::AdsAudit
