#pragma once

#include <string>
#include <string_view>

namespace sdk
{

// Redacts a text for the log: "***" replaces credentials in URLs, Authorization headers, and the values of
// headers, query parameters and JSON members whose names contain "key", "token", "password" or the like.
std::string RedactSecrets(const std::string& text);

// Masks ids and tokens for the log: "ab****gh". Up to 2 * maxVisible characters are masked completely.
std::string ToSecretString(std::string_view value, size_t maxVisible);

} // namespace sdk
