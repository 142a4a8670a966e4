#pragma once

#include <string>

namespace sdk
{

// Redacts a text for the log: "***" replaces credentials in URLs, Authorization headers, and the values of
// headers, query parameters and JSON members whose names contain "key", "token", "password" or the like.
std::string RedactSecrets(const std::string& text);

} // namespace sdk
