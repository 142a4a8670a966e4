#pragma once

#include <map>
#include <optional>
#include <string>

// Command line arguments for the SDK: `--kivo_debug=true`.
namespace sdk::LaunchArgsService
{

using LaunchArgsBundle = std::map<std::string, std::string>;

LaunchArgsBundle& Bundle(); // to be filled first of all, as the platform services read it, too

std::optional<std::string> GetString(const std::string& key);
std::optional<bool> GetBool(const std::string& key); // "true", "FALSE", "1" or "0"; otherwise nullopt

bool AreMockAdsEnabled(); // --kivo_debug=true --kivo_enable_mock=true

} // namespace sdk::LaunchArgsService
