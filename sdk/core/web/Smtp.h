#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Later.h"
#include <string>
#include <vector>

namespace sdk
{

// A letter in plain text, of any script.
struct Letter
{
    std::string from;
    std::vector<std::string> to;
    std::string subject, body;
    long long time = engine::Clock::UnixMs() / 1000;
};

// A server that sends mail for those who have an account there.
struct MailServer
{
    std::string host;        // with ":port" when that is not 587
    std::string authorities; // a file with the certificates that it may be trusted by; empty: the system's
};

// Done when the server has taken the letter, and throws what went wrong. A letter is refused when it has no
// receiver, and when an address or the subject has control characters, which could smuggle in more.
engine::Task SendLetter(Letter letter, MailServer server, std::string password);

} // namespace sdk
