/*
 * Turns the account's data into text for three uses: logs, an HTTP header and the debug tools. The
 * ToText functions mask ids and tokens, while the header and the rows for the tools contain some
 * ids in full.
 */
#include "sdk/core/account/AccountDataStore.h"

#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"

namespace sdk
{

std::string ToText(const KivoUser& user)
{
    return engine::Format("KivoUser{uid: {0}, token: {1}, newUser: {2}, firebaseToken: {3}, "
                          "createdAtTimestamp: {4}, uid2Identity: {5}}",
                          ToSecretString(user.Uid, 2), ToSecretString(user.Token, 2), user.NewUser,
                          ToSecretString(user.AuthToken, 2), user.CreatedAtTimestamp,
                          ToSecretString(user.Uid2Identity, 2));
}

std::string ToText(DeviceInfo device)
{
    // device is a copy, so masking it leaves the caller's data as it is. An id added to DeviceInfo
    // must be added here, too, or it is logged in full.
    for (std::string* id :
         {&device.AndroidId, &device.DeviceId, &device.Uid, &device.DeviceToken, &device.AppInstanceId,
          &device.Idfa, &device.AdId, &device.GpsAdid, &device.UserUuid, &device.Idfv, &device.AttributionId})
        *id = ToSecretString(*id, 2);
    return engine::ToJson(device);
}

std::string DeviceInfo::ToXDeviceInfo() const
{
    // Locale goes under the key local here, but under locale in Fields.
    return "appIdentifier=" + AppIdentifier + ";appVersion=" + AppVersion + ";deviceType=" + DeviceType +
           ";deviceCountry=" + DeviceCountry + ";local=" + Locale + ";language=" + Language +
           ";timezone=" + Timezone + ";brand=" + Brand + ";model=" + Model + ";androidId=" + AndroidId;
}

std::vector<std::pair<std::string, std::string>> AccountDataStore::ToKvData() const
{
    // In the order of AuthType, whose value is the index: Game is 3.
    static constexpr const char* Names[]{"Apple", "Google", "Facebook", "Game", "Anonymous"};
    std::vector<std::pair<std::string, std::string>> data{{"User Id", Uid()},
                                                          {"Device Id", CurrentDevice.DeviceId}};
    if (!CurrentDevice.DeviceToken.empty())
        data.emplace_back("Firebase Push Token", ToSecretString(CurrentDevice.DeviceToken, 2));
    std::string socials;
    // Google and Game give "Google,Game"; without credentials the row stays, with an empty text.
    for (AuthType type : Credentials)
        socials += (socials.empty() ? "" : ",") + std::string(Names[int(type)]);
    data.emplace_back("isAnonymous", engine::ToText(IsAnonymous()));
    data.emplace_back("Socials", socials);
    return data;
}

} // namespace sdk
