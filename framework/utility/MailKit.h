#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "framework/core/UsingEngine.h"
#include "sdk/core/web/Smtp.h"

namespace game
{

// Sends emails to the support team.
class MailKit : public Service
{
public:
    // Opens the device's mail app with a draft that begins with the ids, app version, country and language.
    void SendMailByMailApp(const std::vector<std::string>& toEmails, const std::string& subject,
                           const std::string& body, const std::string& uid, const std::string& deviceId);

    // Sends an email over SMTP, without the mail app. The server is the entry "smtpHost" of
    // GameSetting::builtinInfo. Never throws: errors are in the result.
    struct SendCompleted
    {
        std::string error;     // empty on success
        std::string userToken; // identifies the player to the support team
    };
    Future<SendCompleted> SendMailTo(std::string PlayerTag, sdk::EmailMessage message,
                                     std::string fromEmailPwd);

    std::string GetPlatformName() const;
};

} // namespace game
