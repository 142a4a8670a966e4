#include "framework/utility/MailKit.h"

#include "engine/core/Threads.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/resources/GameSettingData.h"
#include "framework/utility/Url.h"
#include "sdk/core/device/RegionUtils.h"

namespace game
{

void MailKit::SendMailByMailApp(const std::vector<std::string>& toEmails, const std::string& subject,
                                const std::string& body, const std::string& uid, const std::string& deviceId)
{
    std::string facts = "--------------------\n";
    facts += "USER_ID:" + uid + "\n";
    facts += "VERSION:" + GameSettingData::Setting().appInfo.appVersion + "\n";
    facts += "DEVICEID:" + deviceId + "\n";
    facts += "COUNTRY:" + sdk::RegionUtils::CountryCode() + "\n";
    facts += "LANGUAGE:" + ToText(App::Localization->CurrentLanguage()) + "\n";
    facts += "Platform:" + GetPlatformName() + "\n";

    std::string receivers;
    for (const std::string& email : toEmails)
        receivers += (receivers.empty() ? "" : ",") + email;
    ThisDevice().OpenLink("mailto:" + receivers + "?subject=" + Utility::Url::Escape(subject) +
                          "&body=" + Utility::Url::Escape(facts + "\n" + body));
}

static std::string ErrorOfSending(const MailServer& server, const Letter& letter, const std::string& password)
{
    try
    {
        server.Send(letter, password);
        return "";
    }
    catch (const std::exception& error)
    {
        return error.what();
    }
}

Later<MailKit::SendCompleted> MailKit::SendMailTo(std::string PlayerTag, Letter letter,
                                                  std::string fromEmailPwd)
{
    const GameSetting& setting = GameSettingData::Setting();
    MailServer server{setting.GetBuiltInInfo("smtpHost").value_or(""),
                      setting.GetBuiltInInfo("smtpAuthorities").value_or("")};
    std::string error = "the settings of this build name no smtpHost";
    if (!server.host.empty())
        error = co_await InBackground([=] { return ErrorOfSending(server, letter, fromEmailPwd); });
    co_return SendCompleted{error, "AP_Comment【" + PlayerTag + "】"};
}

// Support only knows phones, browsers, macOS and Windows by name, and this is none of them.
std::string MailKit::GetPlatformName() const
{
    return "Unsupported";
}

} // namespace game
