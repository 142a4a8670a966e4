#pragma once

#include "engine/tasks/Clock.h"
#include "engine/tasks/Future.h"
#include <string>
#include <vector>

namespace sdk
{

// A plain text e-mail in UTF-8.
struct EmailMessage
{
    std::string from;
    std::vector<std::string> to;
    std::string subject, body;
    long long time = engine::Clock::UnixMs() / 1000; // Unix time in seconds
};

// An SMTP server with STARTTLS, where the sender has an account.
struct MailServer
{
    std::string host;   // "host" or "host:port"; default port 587
    std::string caFile; // file with the CA certificates to trust; empty: the system's
};

// Sends an e-mail. Completes when the server has accepted it; throws on failure. Also throws if there is no
// recipient, or if an address or the subject has control characters (header injection).
engine::Task SendEmail(EmailMessage email, MailServer server, std::string password);

} // namespace sdk
