#pragma once

#include "framework/utility/Time.h"
#include <string>
#include <vector>

namespace game
{

// A letter in plain text, of any script.
struct Letter
{
    std::string from;
    std::vector<std::string> to;
    std::string subject, body;
    long long time = Utility::Time::GetTimestamp();

    // As it is sent. Throws when it goes to nobody, and when an address or the subject has control characters,
    // which could smuggle in more.
    std::string Text() const;
};

// A server that sends mail for those who have an account there.
struct MailServer
{
    std::string host;        // with ":port" when that is not 587
    std::string authorities; // a file with the certificates that it may be trusted by; empty: the system's

    // Waits until the server has taken the letter, so not for the main thread. Throws what went wrong.
    void Send(const Letter& letter, const std::string& password) const;
};

} // namespace game
