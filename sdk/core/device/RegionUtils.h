#pragma once

#include <string>

// Where the player lives, as far as the device tells.
namespace sdk::RegionUtils
{

std::string CountryCode(); // "BR"; empty when it is not known

// Do the rules of the European Economic Area hold there? Not where the country is not known.
bool IsEea(std::string countryCode = CountryCode());

} // namespace sdk::RegionUtils
