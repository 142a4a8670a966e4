#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "framework/core/Names.h"
#include "sdk/core/web/Smtp.h"

namespace game
{

// Mail to the support team.
class MailKit : public Service
{
public:
    // Opens the phone's mail application with a letter that begins with what support wants to know.
    void SendMailByMailApp(const std::vector<std::string>& toEmails, const std::string& subject,
                           const std::string& body, const std::string& uid, const std::string& deviceId);

    // Sends a letter by itself, through the server that the settings of this build name as "smtpHost".
    struct SendCompleted
    {
        std::string error;     // empty: it is on its way
        std::string userToken; // tells which player it was about
    };
    Later<SendCompleted> SendMailTo(std::string PlayerTag, sdk::Letter letter, std::string fromEmailPwd);

    std::string GetPlatformName() const;
};

} // namespace game
