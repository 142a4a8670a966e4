#pragma once

#include <string>

// The player's country, taken from the device's locale.
namespace sdk::RegionUtils
{

std::string CountryCode(); // ISO 3166 code: "BR"; empty if unknown

// Whether the privacy rules of the European Economic Area (GDPR) apply there; false if unknown.
bool IsEea(std::string countryCode = CountryCode());

} // namespace sdk::RegionUtils
