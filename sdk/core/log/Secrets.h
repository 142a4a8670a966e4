#pragma once

#include <string>
#include <string_view>

namespace sdk
{

// True for names of headers, parameters and members whose values are secret: those with "key", "token",
// "password" or the like in them.
bool IsSecretName(const std::string& name);

// Redacts a text for the log: "***" replaces credentials in URLs, Authorization headers, and the values of
// headers, query parameters and JSON members with secret names. Texts of more than `maxBytes` are truncated
// first: masking several megabytes would hold up the game.
std::string RedactSecrets(const std::string& text, size_t maxBytes = std::string::npos);

// Masks ids and tokens for the log: "ab****gh". Up to 2 * maxVisible characters are masked completely.
std::string ToSecretString(std::string_view value, size_t maxVisible);

} // namespace sdk
