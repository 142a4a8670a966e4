#pragma once

#include <string>

namespace sdk
{

// A text as the log may tell it. Stars take the place of logins in addresses, of Authorization headers, and of
// the values of members in queries and JSON whose names speak of a key, a token, a password or the like.
std::string WithoutSecrets(const std::string& text);

} // namespace sdk
