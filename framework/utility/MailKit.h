#pragma once

#include <string>
#include <vector>

namespace game
{

// Mail to those who help players.
class MailKit
{
public:
    // Opens the phone's mail application with a letter that begins with what support wants to know.
    void SendMailByMailApp(const std::vector<std::string>& toEmails, const std::string& subject,
                           const std::string& body, const std::string& uid, const std::string& deviceId);

    std::string GetPlatformName() const;
};

} // namespace game
