#pragma once

#include "engine/assets/Data.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include <algorithm>
#include <cctype>
#include <optional>
#include <vector>

namespace sdk
{

// The user account, as returned by the back end.
struct KivoUser
{
    std::string Uid;   // assigned by the back end; for a local account a UUID derived from its secret
    std::string Token; // access token for the back end
    bool NewUser = false;
    std::string AuthToken; // token for the cloud authentication service
    unsigned long long CreatedAtTimestamp = 0;
    std::string Uid2Identity;

    bool IsValid() const // false also for a token that can't be sent in an HTTP header
    {
        return !Uid.empty() && !Token.empty() &&
               std::ranges::none_of(Token, [](unsigned char letter) { return std::iscntrl(letter); });
    }

    void Fields(auto& field)
    {
        field("uid", Uid), field("token", Token), field("newUser", NewUser);
        field("firebaseToken", AuthToken), field("createdAtTimestamp", CreatedAtTimestamp);
        field("uid2Identity", Uid2Identity);
    }

    friend bool operator==(const KivoUser&, const KivoUser&) = default;
};

std::string ToText(const KivoUser& user); // for logs: ids and tokens are masked

// Device data that is reported to the back end.
struct DeviceInfo
{
    std::string AndroidId, AppIdentifier, AppVersion, Brand, DeviceCountry, DeviceId, DeviceType, Language,
        Locale, Model;
    bool PushNotificationEnable = false;
    std::string PushType = "FCM", Timezone, Uid;
    std::string DeviceToken; // push token; the device isn't reported while it is empty
    std::string AppInstanceId, Idfa, AdId, GpsAdid, UserUuid, Idfv, AttributionId;

    bool IsValid() const { return !DeviceToken.empty() && !Uid.empty(); }
    std::string ToXDeviceInfo() const; // "appIdentifier=..;appVersion=..;..", for the X-DEVICE-INFO header

    void Fields(auto& field)
    {
        field("androidId", AndroidId), field("appIdentifier", AppIdentifier), field("appVersion", AppVersion);
        field("brand", Brand), field("deviceCountry", DeviceCountry), field("deviceId", DeviceId);
        field("deviceType", DeviceType), field("language", Language), field("locale", Locale);
        field("model", Model), field("pushNotificationEnable", PushNotificationEnable);
        field("pushType", PushType), field("timezone", Timezone), field("uid", Uid);
        field("deviceToken", DeviceToken), field("firebaseAppInstanceId", AppInstanceId), field("idfa", Idfa);
        field("adid", AdId), field("gpsAdid", GpsAdid), field("userUuid", UserUuid), field("idfv", Idfv);
        field("appsflyer_id", AttributionId);
    }

    friend bool operator==(const DeviceInfo&, const DeviceInfo&) = default;
};

std::string ToText(DeviceInfo device); // JSON for logs: ids and tokens are masked

enum class AuthType { Apple, Google, Facebook, Game, Anonymous };
enum class AccountDataStatus { Idle, Initializing, Initialized, Waiting, Error };

// The current user and device. Written only by AccountManager; others read or observe it.
struct AccountDataStore
{
    static AccountDataStore& Instance() { return engine::The<AccountDataStore>(); }

    engine::Value<std::optional<KivoUser>> User; // nullopt until the user is signed in
    engine::Value<AccountDataStatus> Status;
    DeviceInfo CurrentDevice;
    std::vector<AuthType> Credentials;      // sign-in methods linked to the account
    long long AuthTokenLastRefreshTime = 0; // Unix ms; 0: the token comes from an earlier run

    std::string Uid() const { return User.Get() ? User.Get()->Uid : ""; }
    bool IsAnonymous() const { return !Uid().empty() && Credentials == std::vector{AuthType::Anonymous}; }

    std::vector<std::pair<std::string, std::string>> ToKvData() const; // for the debug tools
};

} // namespace sdk
