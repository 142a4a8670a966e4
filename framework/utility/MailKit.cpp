/*
 * Gets player messages to support in two ways. One builds a mailto link and leaves the sending to
 * the mail app, so the caller learns nothing about the outcome. The other sends over SMTP with the
 * server from the game settings and reports the outcome in SendCompleted.
 */
#include "framework/utility/MailKit.h"

#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/resources/GameSettingData.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/storage/AppVersion.h"
#include "sdk/core/web/Url.h"

namespace game
{

void MailKit::SendMailByMailApp(const std::vector<std::string>& toEmails, const std::string& subject,
                                const std::string& body, const std::string& uid, const std::string& deviceId)
{
    std::string deviceInfo = "--------------------\n";
    deviceInfo += "USER_ID:" + uid + "\n";
    deviceInfo += "VERSION:" + sdk::AppVersion::Load().Version + "\n";
    deviceInfo += "DEVICEID:" + deviceId + "\n";
    deviceInfo += "COUNTRY:" + sdk::RegionUtils::CountryCode() + "\n";
    deviceInfo += "LANGUAGE:" + ToText(App::Localization->CurrentLanguage()) + "\n";
    deviceInfo += "Platform:" + GetPlatformName() + "\n";

    std::string recipients;
    // The separator depends on `recipients` being empty, so no comma leads the list.
    for (const std::string& email : toEmails)
        recipients += (recipients.empty() ? "" : ",") + email;
    // Subject and body are escaped because a raw "&" or line break in them would cut the link's
    // fields short.
    ThisDevice().OpenLink("mailto:" + recipients + "?subject=" + sdk::Url::Escape(subject) +
                          "&body=" + sdk::Url::Escape(deviceInfo + "\n" + body));
}

Future<MailKit::SendCompleted> MailKit::SendMailTo(std::string PlayerTag, sdk::EmailMessage message,
                                                   std::string fromEmailPwd)
{
    const GameSetting& setting = GameSettingData::Setting();
    sdk::MailServer server{setting.GetBuiltInInfo("smtpHost").value_or(""),
                           setting.GetBuiltInInfo("smtpAuthorities").value_or("")};
    // The token is set before sending, so the caller gets it on failure too: the tag "42" gives
    // "AP_Comment【42】".
    SendCompleted sent{"", "AP_Comment【" + PlayerTag + "】"};
    try
    {
        // Thrown inside the try block, so a missing setting reaches the caller in `error`, like a
        // failed delivery.
        if (server.host.empty())
            throw std::runtime_error("builtinInfo in GameSetting.json has no smtpHost");
        co_await sdk::SendEmail(message, server, fromEmailPwd);
    }
    catch (const std::exception& error)
    {
        sent.error = error.what();
    }
    co_return sent;
}

// Of the platforms that the support team has names for, only phones report their type.
std::string MailKit::GetPlatformName() const
{
    const std::string type = sdk::PlatformUtils::GetDeviceInfo().DeviceType;
    return type == "android" ? "Android" : type == "ios" ? "iOS" : "Unsupported";
}

} // namespace game
