#pragma once

#include <string>

// The player's country, as the device reports it. The locale is only a fallback: players may read their texts
// in the language of another country.
namespace sdk::RegionUtils
{

std::string CountryCode(); // ISO 3166 code: "BR"; empty if unknown

// Whether the privacy rules of the European Economic Area (GDPR) apply there; false if unknown.
bool IsEea();

} // namespace sdk::RegionUtils
