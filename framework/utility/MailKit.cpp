#include "framework/utility/MailKit.h"

#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/resources/GameSettingData.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/storage/AppVersion.h"
#include "sdk/core/web/Url.h"

namespace game
{

void MailKit::SendMailByMailApp(const std::vector<std::string>& toEmails, const std::string& subject,
                                const std::string& body, const std::string& uid, const std::string& deviceId)
{
    std::string facts = "--------------------\n";
    facts += "USER_ID:" + uid + "\n";
    facts += "VERSION:" + sdk::AppVersion::Load().Version + "\n";
    facts += "DEVICEID:" + deviceId + "\n";
    facts += "COUNTRY:" + sdk::RegionUtils::CountryCode() + "\n";
    facts += "LANGUAGE:" + ToText(App::Localization->CurrentLanguage()) + "\n";
    facts += "Platform:" + GetPlatformName() + "\n";

    std::string receivers;
    for (const std::string& email : toEmails)
        receivers += (receivers.empty() ? "" : ",") + email;
    ThisDevice().OpenLink("mailto:" + receivers + "?subject=" + sdk::Url::Escape(subject) +
                          "&body=" + sdk::Url::Escape(facts + "\n" + body));
}

Future<MailKit::SendCompleted> MailKit::SendMailTo(std::string PlayerTag, sdk::EmailMessage letter,
                                                   std::string fromEmailPwd)
{
    const GameSetting& setting = GameSettingData::Setting();
    sdk::MailServer server{setting.GetBuiltInInfo("smtpHost").value_or(""),
                           setting.GetBuiltInInfo("smtpAuthorities").value_or("")};
    SendCompleted sent{"", "AP_Comment【" + PlayerTag + "】"};
    try
    {
        if (server.host.empty())
            throw std::runtime_error("the settings of this build name no smtpHost");
        co_await sdk::SendEmail(letter, server, fromEmailPwd);
    }
    catch (const std::exception& error)
    {
        sent.error = error.what();
    }
    co_return sent;
}

// The support team only has names for phones, browsers, macOS and Windows, none of which applies here.
std::string MailKit::GetPlatformName() const
{
    return "Unsupported";
}

} // namespace game
